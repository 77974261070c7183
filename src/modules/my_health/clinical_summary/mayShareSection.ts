import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import type { Section } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'

const { CLINICAL_SUMMARY_MAP } = OV_CONSTANTS
const SECTIONS: Record<keyof typeof CLINICAL_SUMMARY_MAP, Section> = {
  care_needs: 'careNeeds', eligible_care_needs: 'careNeeds', care_plans: 'carePlans', allergies: 'allergy', diagnosis: 'diagnose',
  medications: 'medication', surgeries: 'surgery', procedures: 'procedure', encounters: 'encounter', vitals: 'vital',
  immunizations: 'immunization', family_health_history: 'familyHistory', labs: 'labs',
}

/** A helper may only share sections that they may change. `id` is that of a section choice. */
export const mayShareSection = (id: number) => Orvia.services.kinfoldService.isOriginalUser()
  || Object.entries(SECTIONS).some(([key, section]) => CLINICAL_SUMMARY_MAP[key as keyof typeof SECTIONS] === Number(id) && mayChange(section))
