import { isOpenedAnew } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { router } from '@/core/router'
import type { RouteParams } from '@/core/routes'
import { inTab } from '@/core/storage/stored'
import { toDay } from '@/core/texts/days'
import type { BackParams } from '@/core/wayBack'
import type { Choice } from '@/shared/records/choice'
import { alertOf, newReminder, reminderOf } from '../medication_reminders/reminderForm'
import type { ReminderForm } from '../medication_reminders/reminderForm'
import type { MedicationCategory, MemberPharmaceutical, Pharmaceutical, PrescriptionSubmission } from '../medicineRecords'
import type { Pharmacy } from '../pharmaciesService'
import type { WizardPage } from './wizardPages'

const { ISO_DATE_FORMAT, NONE_OPTION, ROUTE_STATES } = OV_CONSTANTS
/** The half-filled form waits here while the member looks for their doctor, or reloads the page. */
export const keptForm = inTab<PrescriptionFormData>('prescription_form_data')
/** Forms that were left but not given up. The next "Add Medicine" restores one. */
const leftForms = inTab<PrescriptionFormData[]>('left_prescriptions')

export interface DoctorChoice { id: number | string, name: string, lines?: string[] }
/** A pharmacy, or the entry "None" or "Other". */
export type PharmacyChoice = Omit<Partial<Pharmacy>, 'id' | 'name'> & { id: number | string, name: string, lines?: string[] }
export interface RefillForm { date?: string, refillsRemaining?: number | null, daysSupply?: number | null }
export type Dosage = Pick<Pharmaceutical, 'id'> & Partial<Pharmaceutical> & { display_text?: string }

export interface PrescriptionFormData {
  page?: WizardPage['name']
  type: MedicationCategory
  medicine?: Choice<string>
  dosage?: Dosage
  dosageAmount?: string
  rxId?: string
  /** ISO date. */
  prescribedDate?: string
  doctor?: DoctorChoice
  pharmacy?: PharmacyChoice
  nickName: string
  reminder: ReminderForm
  refill: RefillForm
  /** The member's own picture: a data URL, or the address of one that was given before. */
  pill_image?: string
  isNotAmongProducts: boolean
  /** This field and those below are only set for an edit. */
  id?: number
  /** Saved values, which "Skip" restores. */
  before?: Pick<PrescriptionFormData, 'reminder' | 'nickName'>
  /** For `overNewest`: the medicine as it was, then each try to change it. */
  sent?: PrescriptionSubmission[]
}

export const emptyForm = (type: MedicationCategory): PrescriptionFormData =>
  ({ type, nickName: '', reminder: newReminder(), refill: {}, isNotAmongProducts: false })

export function formOf(medicine: MemberPharmaceutical): PrescriptionFormData {
  const { alert, id, instructions_for_use, medication_type, nick_name, pharmaceutical, physician, pill_image } = medicine
  const { name } = pharmaceutical
  const pharmacy = medicine.prescription_fill?.pharmacy
  const before = { nickName: nick_name ?? '', reminder: reminderOf(alert, instructions_for_use) }
  const form: PrescriptionFormData = {
    ...emptyForm(medication_type ?? { id: 1 }), page: 'ADD_MEDICATION', id, medicine: { id: name, display_text: name }, dosage: { id: pharmaceutical.id },
    rxId: medicine.rx_id ?? undefined, prescribedDate: toDay(medicine.prescribed_date)?.format(ISO_DATE_FORMAT),
    doctor: physician ? { id: physician.id, name: physician.user?.full_name ?? '' } : undefined,
    pharmacy: pharmacy?.id && pharmacy.name ? pharmacy as PharmacyChoice : undefined,
    ...structuredClone(before), before, pill_image: pill_image ?? undefined,
  }
  return { ...form, sent: [changesOf(form)] }
}
/** What is sent of the form, without its picture: that is sent only when it is new. */
export const changesOf = (form: PrescriptionFormData, isShort = false): PrescriptionSubmission =>
  ({ ...submissionOf(form, isShort), pill_image: undefined })
/** Whether leaving the form loses something. */
export function isHalfFilled(form: PrescriptionFormData) {
  const { medicine, page, sent, type } = form
  if (!medicine || page === 'ADD_MEDICATION_SUCCESS') return false
  // Back in the search, a form with only the last medicine's name counts as empty.
  const before = page === 'FIND_MEDICATION' ? changesOf(emptyForm(type)) : sent?.[0]
  return !!submissionOf(form, false).pill_image || JSON.stringify(changesOf(form)) !== JSON.stringify(before)
}

export function readForm(): PrescriptionFormData | undefined {
  const form = keptForm.get()
  return form?.type && form.medicine ? { ...emptyForm(form.type), ...form } : undefined
}
export function keepForm(form: PrescriptionFormData) {
  // Storage may be too small for a photo. Then keep the form without it.
  if (!keptForm.set(form)) keptForm.set({ ...form, pill_image: undefined })
}

const isOf = (pharmaceutical?: number | string) => (form?: PrescriptionFormData) => !!form && isSameId(form.dosage?.id, pharmaceutical)
const forget = (isGone: (form: PrescriptionFormData) => boolean) =>
  leftForms.set((leftForms.get() ?? []).filter((form) => !isGone(form)))
/** Removes the forms of a saved medicine, not the next one that the member may have begun. */
export function forgetSent({ pharmaceutical }: PrescriptionSubmission) {
  if (isOf(pharmaceutical)(keptForm.get())) keptForm.remove()
  forget(isOf(pharmaceutical))
}
export const forgetLeft = ({ dosage, medicine }: PrescriptionFormData) =>
  forget((form) => form.medicine?.id === medicine?.id && isOf(dosage?.id)(form))
export function keepLeft(form: PrescriptionFormData) {
  forgetLeft(form)
  // The form opens again at the page that names the medicine.
  const left: PrescriptionFormData = { ...form, page: 'ADD_MEDICATION' }
  const others = leftForms.get() ?? []
  if (!leftForms.set([...others, left])) leftForms.set([...others, { ...left, pill_image: undefined }])
}
/** Keeps a form that was refused after its member had left it, unless they have come back to it. */
export function keepRefused(form: PrescriptionFormData) {
  const isOnScreen = router.globals.current.name === ROUTE_STATES.ADD_MEDICINE && isOf(form.dosage?.id)(keptForm.get())
  if (!isOnScreen) keepLeft(form)
}
export function takeLeft(): PrescriptionFormData | undefined {
  const [first, ...others] = leftForms.get() ?? []
  if (first) leftForms.set(others)
  return first
}

/** A kept edit continues only from its medicine's details, a kept new medicine only after "Back" or a reload. */
export const belongsHere = ({ id }: PrescriptionFormData, { back, params }: BackParams) =>
  id ? back === 'medication_details' && isSameId(params?.memberPharmaceuticalId, id) : !isOpenedAnew()

/** Whether a tab or section of the details is wanted. Otherwise the short form replaces them. */
export const asksForDetails = ({ section, tab }: RouteParams = {}) => !!tab || !!section

export const chosen = (choice?: { id: number | string }) => choice && choice.id !== NONE_OPTION ? Number(choice.id) : undefined

/**
 * The short flow adds medicines without reminder, refill and picture.
 * Edits still send the reminder: otherwise the platform would remove it.
 */
export function submissionOf(form: PrescriptionFormData, isShort: boolean): PrescriptionSubmission {
  const { dosage, id, isNotAmongProducts, nickName, pill_image, refill: { daysSupply, date, refillsRemaining }, reminder } = form
  const rx_id = form.rxId || undefined
  const alert = alertOf(reminder)
  const body: PrescriptionSubmission = {
    pharmaceutical: dosage?.id, pharmaceutical_not_found: !isShort && isNotAmongProducts, rx_id,
    pharmacy: chosen(form.pharmacy), physician: chosen(form.doctor),
    prescribed_date: toDay(form.prescribedDate)?.format(ISO_DATE_FORMAT) ?? null,
  }
  if (isShort && !id) return body
  return {
    ...body, nick_name: nickName || undefined, pill_image: pill_image?.split('base64,')[1],
    alert: alert && { ...alert, timesPerDay: reminder.timesPerDay },
    prescription_fill: !id && date && daysSupply
      ? { date, refills_remaining: refillsRemaining ?? undefined, days_supply: daysSupply, prescription_number: rx_id } : undefined,
  }
}
