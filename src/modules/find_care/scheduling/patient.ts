import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { toDay } from '@/core/texts/days'
import { nationalPhone } from '@/shared/commonUtils/text/nationalPhone'
import type { AppointmentVisitor } from '@/shared/records/appointmentRecords'
import type { MemberRegistrationPayload, MemberRegistrationResult, VisitorData } from '@/shared/records/schedulingRecords'

const { regexPatterns } = OV_CONSTANTS

export interface Patient extends Omit<VisitorData, 'dob'> {
  middle_name: string
  dob?: MomentInput
}

/** Longest texts that the scheduling systems take. */
const LENGTHS: Partial<Record<keyof Patient, number>> = {
  first_name: 30, middle_name: 30, last_name: 30, email: 60, address_1: 31, address_2: 31, city: 31, state: 31, zip: 10,
}

export const emptyPatient = (): Patient => ({
  first_name: '', middle_name: '', last_name: '', email: '', phone_number: '', sex_at_birth: '', can_receive_text: false,
  address_1: '', address_2: '', city: '', state: '', zip: '',
})

export function patientOfVisitor(visitor?: AppointmentVisitor | null): Patient {
  const known = {
    ...visitor, phone_number: visitor?.phone_number || visitor?.phone,
    // Practices refuse a single character, so apartment "4" becomes "#4".
    address_2: visitor?.address_2?.replace(/^\s*(\S)\s*$/, '#$1'),
  }
  const patient = { ...emptyPatient(), dob: visitor?.dob } as Patient & Record<string, unknown>
  for (const name of Object.keys(emptyPatient()) as (keyof Patient)[]) {
    const value = known[name as keyof typeof known]
    if (value !== undefined && value !== null) patient[name as string] = typeof value === 'string' ? value.slice(0, LENGTHS[name]) : value
  }
  return patient
}

export function patientOfProfile(profile: MemberProfile, email = ''): Patient {
  const { date_of_birth: dob, first_name, gender_code, last_name, middle_name, phone } = profile.user ?? {}
  return patientOfVisitor({
    first_name, middle_name, last_name, dob, email, phone_number: phone ?? '',
    sex_at_birth: ['M', 'F'].includes(gender_code ?? '') ? gender_code : '',
    address_1: profile.address_line_1, address_2: profile.address_line_2, city: profile.city, state: profile.state,
    zip: profile.zipcode,
  })
}

const fits = (pattern: string, text?: string | null) => new RegExp(pattern).test(text ?? '')

export const isComplete = ({ address_1, city, email, first_name, last_name, phone_number, sex_at_birth, state, zip }: Patient) =>
  [address_1, city, first_name, last_name, sex_at_birth, state].every(Boolean)
  && fits(regexPatterns.zipCode, zip) && fits(regexPatterns.email, email) && /\d{10}$/.test((phone_number ?? '').replace(/\D/g, ''))

/** The patient as a booking sends them, without empty fields. */
export function visitorOf({ address_2, middle_name: _, dob, phone_number, ...patient }: Patient): VisitorData {
  return {
    ...patient, phone_number: nationalPhone(phone_number ?? ''), ...address_2 && { address_2 },
    dob: toDay(dob)?.format(OV_CONSTANTS.ISO_DATE_FORMAT) ?? '',
  }
}

export const registrationOf = (patient: Patient): MemberRegistrationPayload =>
  ({ ...visitorOf(patient), ...patient.middle_name && { middle_name: patient.middle_name[0] } })

/** The patient's number at the practice, or a placeholder if several patients match. */
export const patientNumber = (registered: MemberRegistrationResult | null): { mrn?: string, local_ids?: object[] } => !Array.isArray(registered) ? { mrn: registered?.mrn, local_ids: registered?.local_ids }
  : registered[0]?.includes('MULTI-MATCH') ? { mrn: OV_CONSTANTS.MULTI_MATCH_CANDIDATE, local_ids: [{}] } : {}
