import { recordsOf } from '@/core/rest/recordsOf'
import type { PricedMedicine } from '@/shared/pricing_block/pricedMedicine'
import { plainStrength } from '@/shared/summary_block/plainStrength'
import type { Pharmacy } from './pharmaciesService'

export interface MedicationCategory { id: number, display_text?: string }
export interface Choice { id: number | string, display_text: string }
export interface PrescriptionFilterChoices { pharmacy: Choice[], pharmaceutical: Choice[] }

export interface SplSection { id: string | number, title?: string | null, content: string }
/** A drug at one strength. */
export interface Pharmaceutical {
  id: number | string
  name: string
  generic_name?: string | null
  /** Such as "10" or ".5". */
  strength?: string | number | null
  strength_measure?: string | null
  ndc_code?: string | null
  pill_image?: string | null
  label_image?: string | null
  has_generic_available?: boolean
  /** Sections of the drug's label. */
  spl?: SplSection[] | null
}

export type DayCode = 'MO' | 'TU' | 'WE' | 'TH' | 'FR' | 'SA' | 'SU'
export interface MedicationAlert {
  /** 2: on `week_days`; 3: every `interval` days. */
  frequency?: number | null
  interval?: number | null
  /** Such as "08:00". */
  day_time?: string[] | null
  week_days?: DayCode[] | null
  /** Whether to remind of taking the medicine, and of refilling it. */
  medication_alert?: boolean
  refill_alert?: boolean
  /** The schedule in words. */
  alert_info_text?: string | null
}
export interface MedicationAlertSubmission {
  device_timezone: string
  medication_alert: boolean
  refill_alert: boolean
  frequency: number
  interval: number
  day_time: string[]
  instructions_for_use: string
  repeat_days?: DayCode[]
  timesPerDay?: number
  prescription_fill?: object
}

export interface LatestFill {
  date?: string | null
  refills_remaining?: number | string | null
  next_refill_date?: string | null
  prescription_number?: string | null
  days_supply?: number | null
  /** Reported by the member, who may remove the medicine. */
  self_reported?: boolean
  pharmacy?: Partial<Pharmacy> | null
}
export interface Prescriber { id: number, user?: { full_name: string, phone?: string | null } | null, pill_image?: string | null }

export interface MemberPharmaceutical {
  id: number
  pharmaceutical: Pharmaceutical
  medication_type?: MedicationCategory | null
  /** Days of supply. */
  quantity?: number | string | null
  rx_id?: string | null
  prescribed_date?: string | null
  nick_name?: string | null
  instructions_for_use?: string | null
  /** The member's own picture. */
  pill_image?: string | null
  physician?: Prescriber | null
  prescription_fill?: LatestFill | null
  historical_prescription_fills?: { physician_name?: string, pharmacy?: { name?: string } | null, date?: string | null }[] | null
  is_time_to_refill?: boolean
  is_historical?: boolean
  alert?: MedicationAlert | null
}
export interface PrescriptionSearchQuery {
  start_date?: string
  end_date?: string
  pharmacy?: Choice['id']
  pharmaceutical?: Choice['id']
}
export interface PrescriptionSearchResult {
  prescriptions: MemberPharmaceutical[]
  historical_prescriptions: MemberPharmaceutical[]
  /** False: the member says that they take none. Null: nobody knows. */
  has_prescriptions: boolean | null
}

export interface PrescriptionSubmission {
  pharmaceutical?: Pharmaceutical['id']
  /** The member takes none of the products whose pictures were offered. */
  pharmaceutical_not_found: boolean
  /** Base64 of a JPEG. */
  pill_image?: string
  pharmacy?: number
  rx_id?: string
  physician?: number
  prescribed_date: string | null
  nick_name?: string
  alert?: MedicationAlertSubmission
  prescription_fill?: { date: string, refills_remaining?: number, days_supply: number, prescription_number?: string }
}
/** In a refusal: the medicine that the member already has. */
export interface KnownMedicine { member_pharmaceutical_id: number | string, pharmaceutical_name: string }

export type OfferKind = 'coupon' | 'membership' | 'cash'
export interface DrugPrice {
  pharmacy: string
  price: number
  location?: string
  types?: OfferKind | OfferKind[] | null
  /** Page of the coupon or membership. */
  url?: string | null
}
export interface DrugPriceComparison {
  name?: string
  dosage?: string
  form?: string
  quantity?: number
  prices_data?: DrugPrice[] | Record<string, DrugPrice> | null
}
export interface DrugPriceQuery { name: string, quantity?: number | string | null, dosage?: string, ndc?: string }

/** What a drug costs the member through their plan. */
export interface RtpbcPricing {
  coverage_price?: { patient_responsibility?: number | null } | null
  alternatives?: {
    name: string, generic_name?: string | null, dosage?: string | null, supply?: number | null, price?: number | null
    is_generic?: boolean
  }[] | null
}
export interface RtpbcQuery {
  is_formulary?: unknown
  drug_tier?: unknown
  plan_id?: string | null
  pharmacy_type?: string
  get_only_price?: true
}
/** A drug that a plan covers. Its details open on `medication_details`, like those of the member's own medicines. */
export interface FormularyDrug extends PricedMedicine { id: number }
export interface Plan { name?: string | null, external_id: string }
export interface PharmacyType { display: string, code: string }
export interface PlanPharmacyChoices { plans: Plan[], pharmacy_types: PharmacyType[] }

export enum DoseStatus { Taken = 1, Missed, NotYetTaken, Skip, Snooze }
export interface ReminderEvent {
  event_id: number
  /** Part of the dose's identity, so it is sent back unchanged. */
  event_datetime: string
  status: DoseStatus
  allowed_status: DoseStatus[]
  snooze_time?: string | null
  pharmaceutical_name: string
  pharmaceutical_generic_name?: string | null
  pharmaceutical_strength?: string | number | null
  pharmaceutical_strength_measure?: string | null
  instructions_for_use?: string | null
  pill_image?: string | null
}
export interface RemindersQuery {
  from_datetime: string
  to_datetime: string
  is_after: 'True'
  event_type_id: number
  device_timezone: string
}
export interface Reminders {
  /** By day, then by time ("08:00:00"). */
  events?: Record<string, Record<string, ReminderEvent[] | null> | null> | null
  /** The member has a reminder, on this day or another. */
  is_reminder_setup: boolean
}
export interface DoseStatusChange { event_datetime: string, status: DoseStatus, device_timezone: string }
export interface DoseStatusAnswer {
  status: DoseStatus
  allowed_status: DoseStatus[]
  snooze_time?: string | null
  /** The questions on why the dose was skipped. */
  questionnaire_identity?: string | null
  recurring_event_detail_id?: number | null
}

/** A refill that the member reports. */
export interface PrescriptionFill {
  memberPharmaceutical: number
  date: string
  pharmacy: number | null
  prescriptionNumber: string | null
  daysSupply: number
  refillsRemaining: number | null
}
export interface PendingRefill {
  id: number
  image?: string | null
  pharmaceutical: Pick<Pharmaceutical, 'name' | 'generic_name' | 'strength' | 'strength_measure'>
  instructions_for_use?: string | null
  timeToRefill?: boolean
  savings?: string | null
}
export interface FillDetails {
  id: number
  pharmaceutical: Pick<Pharmaceutical, 'name' | 'generic_name' | 'strength' | 'strength_measure' | 'has_generic_available'>
  prescription_fill?: LatestFill | null
  days_supply?: number | null
  date?: string | null
}

/** Prices come as a list or a map. Offers without a price are left out. */
export const pricesOf = (comparison?: DrugPriceComparison | null): DrugPrice[] => {
  const { prices_data } = comparison ?? {}
  return prices_data && typeof prices_data === 'object' ? recordsOf(Object.values(prices_data)).filter(({ price }) => price != null) : []
}

const KINDS: readonly OfferKind[] = ['coupon', 'membership', 'cash']
/** `types` is one kind or several. Unknown kinds are left out. */
export const kindsOf = ({ types }: Pick<DrugPrice, 'types'>): OfferKind[] => [types ?? []].flat().filter((type) => KINDS.includes(type))

/** Such as "0.5 mg". */
export const strengthOf = ({ strength, strength_measure }: Pick<Pharmaceutical, 'strength' | 'strength_measure'>) =>
  [plainStrength(strength), strength_measure].filter(Boolean).join(' ')
