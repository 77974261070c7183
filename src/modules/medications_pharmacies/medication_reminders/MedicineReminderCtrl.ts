import { computed, reactive } from 'vue'
import type { Moment, MomentFormatSpecification } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { recordsOf } from '@/core/rest/recordsOf'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import { lookFirst } from '@/core/sending/overNewest'
import { isLost, sending, whenSent } from '@/core/sending/sending'
import type { Sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { whenBackInFront } from '@/core/whenBackInFront'
import { DoseStatus } from '../medicineRecords'
import type { DoseStatusAnswer, DoseStatusChange, ReminderEvent } from '../medicineRecords'

const { ISO_DATETIME_FORMAT, TIME_FORMAT, templateUrls } = OV_CONSTANTS
const MEDICINES = 12
const SPOKEN_TIME = 'hh:mm a'

export type Dose = ReminderEvent
/** The doses that are due at `key`, a time of the day. */
export interface DoseGroup { key: string, value: Dose[] }

/** Identifies a dose also after its day was loaded again. */
const keyOf = ({ event_datetime, event_id }: Dose) => `${event_id} ${event_datetime}`

/**
 * The time in words, or undefined if it can't be read. Times without a
 * day are read as UTC: local time lacks an hour when clocks go forward.
 */
function spoken(time: string | null | undefined, format: MomentFormatSpecification = TIME_FORMAT, as = SPOKEN_TIME) {
  const read = time ? (format === TIME_FORMAT ? moment.utc : moment)(time, format) : undefined
  return read?.isValid() ? read.format(as) : undefined
}

const detailOf = ({ response }: ApiError) => (response?.data as { data?: { detail?: string } } | undefined)?.data?.detail

/** The doses of a day, and whether each was taken. */
export function MedicineReminderCtrl({ medicPharmaciesService, modalService }: Services) {
  let day = moment()
  /** Whether `day` was today when it was chosen. */
  let wasToday = true
  /** Counts what the member does, so that answers to earlier requests are ignored. */
  let acts = 0
  const vm = reactive({
    reminders: loading(() => load()),
    mayChange: mayChange('medication'),
    changing: sending((error) => refusalsOf(error).status ?? detailOf(error) ?? translateMarkup(
      'An error occurred while updating reminder status. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'),
    { mayRepeat: true }),
    isChanging: (dose: Dose): boolean => vm.changing.sends(keyOf(dose)),
    /** Failed changes and their retry, by `keyOf` the dose. Changes of other doses don't clear them. */
    failures: new Map<string, Pick<Sending, 'again' | 'failure'>>(),
    failureOf: (dose: Dose) => vm.failures.get(keyOf(dose)),
    /** Whether a dose on the screen has a failure. */
    showsFailed: computed((): boolean => !!vm.reminders.data?.groups.some(({ value }) => value.some(vm.failureOf))),
    onDateChange, changeStatusCallBack, addMedication,
  })

  async function load(on = day): Promise<{ groups: DoseGroup[], isReminderSetup: boolean }> {
    const { events, is_reminder_setup } = await medicPharmaciesService.getMedicineRemindersList({
      from_datetime: on.clone().startOf('day').format(ISO_DATETIME_FORMAT),
      to_datetime: on.clone().endOf('day').format(ISO_DATETIME_FORMAT),
      is_after: 'True', event_type_id: MEDICINES, device_timezone: moment.tz.guess(),
    })
    const groups = Object.values(events ?? {}).flatMap((times) => Object.keys(times ?? {}).sort().map((time) => ({
      key: spoken(time) ?? time,
      value: recordsOf(times![time]).map((dose) => ({ ...dose, allowed_status: dose.allowed_status ?? [], snooze_time: spoken(dose.snooze_time) })),
    })))
    return { groups, isReminderSetup: is_reminder_setup }
  }

  whenSent(() => vm.reminders.load())
  /**
   * Loads the doses again, as one may have been taken on another device.
   * If today's doses were shown and a new day has begun, reloads the page.
   */
  whenBackInFront(async () => {
    if (wasToday && !moment().isSame(day, 'day')) {
      await router.stateService.reload()
      return undefined
    }
    return { before: acts, data: await load() }
  }, ({ before, data }) => { if (acts === before) Object.assign(vm.reminders, { data, error: undefined }) })

  function onDateChange(date: Moment) {
    acts++
    day = date
    wasToday = moment().isSame(date, 'day')
    vm.changing.failure = undefined
    vm.failures.clear()
    vm.reminders.data = undefined
    void vm.reminders.load()
  }

  /** The dose as the platform has it now. */
  async function look(dose: Dose, on: Moment): Promise<DoseStatusAnswer | undefined> {
    const { groups } = await load(on)
    const kept = groups.flatMap(({ value }) => value).find((one) => keyOf(one) === keyOf(dose))
    return kept && { ...kept, snooze_time: kept.snooze_time && moment(kept.snooze_time, SPOKEN_TIME).format() }
  }
  /**
   * Saves the status, unless another device has marked the dose as taken or skipped:
   * nobody should take it twice. After a lost answer, checks whether the status was saved.
   */
  async function save(dose: Dose, body: DoseStatusChange, oldStatus: DoseStatus, on: Moment): Promise<DoseStatusAnswer> {
    vm.failures.delete(keyOf(dose))
    const newest = await lookFirst(() => look(dose, on))
    if (newest && newest.status !== oldStatus && [body.status, DoseStatus.Taken, DoseStatus.Skip].includes(newest.status)) return newest
    try {
      return await medicPharmaciesService.updateMedicineReminderStatus(dose.event_id, body)
    } catch (error) {
      const kept = isLost(error as ApiError) ? await look(dose, on).catch(() => undefined) : undefined
      if (kept?.status !== body.status) throw error
      return kept
    }
  }

  /** The picker has already set `dose.status`. While the dose is being saved, another change is undone. */
  async function changeStatusCallBack(dose: Dose, status: DoseStatus, oldStatus: DoseStatus) {
    if (vm.isChanging(dose)) return void (dose.status = oldStatus)
    acts++
    const body = { event_datetime: dose.event_datetime, status, device_timezone: moment.tz.guess() }
    const on = day
    let isSaved = false
    await vm.changing.send(() => save(dose, body, oldStatus, on), (answer) => {
      isSaved = true
      acts++
      if (!vm.reminders.data?.groups.some(({ value }) => value.includes(dose))) void vm.reminders.load()
      // Set the status, too: the failure has put back the old one, and "Try again" runs without the picker that would set the new one.
      Object.assign(dose, {
        status: answer.status, allowed_status: answer.allowed_status ?? [], snooze_time: spoken(answer.snooze_time, moment.ISO_8601, 'h:mm a'),
      })
      const { questionnaire_identity: questionnaireIdentity, recurring_event_detail_id: recurringEventDetailId } = answer
      if (answer.status === DoseStatus.Skip && questionnaireIdentity && recurringEventDetailId) {
        modalService.open({
          templateUrl: templateUrls.medicationsNotTakenSurvey, controller: 'MedicationNotTakenSurveyCtrl', size: 'SIZE_400',
          backdrop: 'static', resolve: { questionnaireIdentity, recurringEventDetailId },
        })
      }
    }, { about: keyOf(dose) })
    if (isSaved) return
    dose.status = oldStatus
    vm.failures.set(keyOf(dose), { failure: vm.changing.failure, again: () => changeStatusCallBack(dose, status, oldStatus) })
  }

  /** Reminders are set in a medicine's details, so this leads to the medicines. */
  function addMedication() {
    void openPage('medications_pharmacies', { collapsePast: true })
  }
  return vm
}
export type MedicineReminderCtrl = ReturnType<typeof MedicineReminderCtrl>
