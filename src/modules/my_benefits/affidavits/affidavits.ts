import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'

const {
  AFFIDAVIT_TYPE_CHOICES: { BIOMETRIC, DENTAL, NICOTINE, PHYSICAL, RETROHEALTH, TESSALY_AFFIDAVIT, VISION },
  CLIENT_SLUGS: { DUNMORE, TARROW_COMPANY }, CLIENTS_AFFIDAVIT_IMAGES, DATE_CONSTANT, images, WELLNESS_TYPE,
} = OV_CONSTANTS

interface Affidavit {
  title: string
  /** What the member says they have done. */
  activity?: string
  /** Before the affidavit, the member's details as an employee are sent and checked. */
  verifiesMember?: boolean
}

const affidavits = (client?: string): Record<string, Affidavit | undefined> => ({
  [NICOTINE.TYPE]: { title: 'Nicotine Attestation' },
  [RETROHEALTH.TYPE]: { title: 'Quillon Opt In Program', activity: 'Quillon Opt In Program', verifiesMember: true },
  [TESSALY_AFFIDAVIT.TYPE]: { title: 'Tessaly Wellness Affidavit', activity: 'Tessaly Wellness', verifiesMember: true },
  [BIOMETRIC.TYPE]: { title: 'Biometrics Verification Affidavit', activity: 'Biometric lab tests' },
  [DENTAL.TYPE]: { title: 'Dental Verification Affidavit', activity: 'Dental Visit' },
  [PHYSICAL.TYPE]: {
    title: 'Physical Verification Affidavit', activity: client === DUNMORE ? 'Provider Visit' : 'Annual Physical Examination',
  },
  [VISION.TYPE]: { title: 'Vision Verification Affidavit', activity: 'Eye Exam' },
})

/** What the member's client requires in an affidavit of this type. */
export function affidavitOf(type: string) {
  const { clientSlug = '', hasWellnessProgram } = Orvia.rootScope
  const affidavit = affidavits(clientSlug)[type]
  const isTarrow = clientSlug === TARROW_COMPANY
  const isVisit = type === DENTAL.TYPE || type === PHYSICAL.TYPE
  const [first] = WELLNESS_TYPE
  const logos: Record<string, string | undefined> = { ...images.clientLogos, ...CLIENTS_AFFIDAVIT_IMAGES }
  return affidavit && {
    ...affidavit, isTarrow,
    logo: logos[clientSlug],
    /** Visits need a signature for Tarrow only. */
    isSigned: isTarrow || !isVisit,
    /** Who fills in the form, where it isn't the member. */
    providerType: isVisit ? undefined : 'MEDICAL',
    firstVisit: isTarrow && hasWellnessProgram && WELLNESS_TYPE.includes(type) && new Date() > new Date(DATE_CONSTANT.wellnessProgram)
      ? type === first ? DATE_CONSTANT.physical : DATE_CONSTANT.wellnessProgram : undefined,
  }
}
