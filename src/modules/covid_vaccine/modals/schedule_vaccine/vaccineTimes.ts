/*
 * Offers free appointment times for a vaccination in two ways: as a list of the next ones, filled
 * by `load`, or through a day picker, created by `chooseByDate`. Either way the choice ends up in
 * `vm.time`. For a second dose, the slot and vaccine type of the first go into the request and set
 * the picker's first day. `chooseAgain` relies on an earlier `load` unless a picker exists.
 */
import type { Moment } from 'moment'
import { computed, getCurrentScope, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import { refusalOf } from '@/core/rest/refusals'
import type { MemberSettings } from '@/core/settings/records'
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { bookAppointmentCtrl } from '@/shared/book_appointment/bookAppointmentCtrl'
import type { BookAppointmentCtrl } from '@/shared/book_appointment/bookAppointmentCtrl'
import { dotted, readSlots } from '@/shared/book_appointment/slots'
import { getESTOrEDT } from '@/shared/commonUtils/dates/getESTOrEDT'
import { isExpected } from '@/shared/commonUtils/errors/expectedStatuses'
import type { FreeTime } from '@/shared/records/appointmentSlot'
import type { VaccineBookingExtraData } from './covidVaccineScheduleModalCtrl'

const { errorMessageCatalog: { noAppointmentSlotAvailableError }, ISO_DATE_FORMAT } = OV_CONSTANTS
/** Days between the doses, unless the client has others. */
const WAIT = { moderna: 28, pfizer: 21 }

/** The first day on which the second dose may be given. */
export function earliestDay(
  { firstApptSlot, vaccineType }: Pick<VaccineBookingExtraData, 'firstApptSlot' | 'vaccineType'>,
  { moderna_offset, pfizer_offset }: Pick<MemberSettings, 'moderna_offset' | 'pfizer_offset'> = {},
): Moment {
  // An offset of 0 from the settings counts, as only null or undefined falls back to `WAIT`. Any
  // type but the exact text 'Moderna' takes the Pfizer wait.
  const wait = vaccineType === 'Moderna' ? moderna_offset ?? WAIT.moderna : pfizer_offset ?? WAIT.pfizer
  const firstDose = toDay(firstApptSlot?.split('T')[0])
  // Never a past day: a Pfizer dose on 1 February plus 21 days gives 22 February, but asked on 1
  // March the result is 1 March.
  return moment.max(moment(), firstDose?.add(wait, 'days') ?? moment())
}

/** "Thursday, Feb 25th at 9:00 a.m." */
export const nextTime = ({ slot }: Pick<FreeTime, 'slot'>) => dotted(slot.format(translate('dddd, MMM Do [at] h:mm a')))
/** The next free times of a vaccination center, or those of a day. */
export function vaccineTimes(
  { isBookingVaccineDose2, physicianId, practiceLocation, ...doseOne }: VaccineBookingExtraData, code: () => string | undefined,
  onFailure: (isFullyBooked: boolean) => void,
) {
  const { doctorsService, dynamicSettingsService } = Orvia.services
  // Kept for `load` and `chooseByDate`, which may run when no scope is active: state created
  // inside it stops with the dialog. The function must therefore be called within an active scope.
  const dialog = getCurrentScope()!
  const providerId = practiceLocation.showMultipleProvidersSlot ? undefined : physicianId
  const title = 'Next Available Appointments ([[timezoneAbbr]])'

  // Once `byDate` exists, `time` ignores `picked`, even while the picker has no time yet.
  const vm = reactive({
    title: computed((): string => translate(title, { timezoneAbbr: getESTOrEDT(vm.next?.data?.[0]?.slot ?? Date.now()) })),
    next: undefined as Loading<FreeTime[]> | undefined, showsMore: false, picked: undefined as FreeTime | undefined,
    byDate: undefined as BookAppointmentCtrl | undefined,
    time: computed((): FreeTime | undefined => vm.byDate ? vm.byDate.time : vm.picked),
    load, chooseByDate, chooseAgain,
  })

  /** Loads the next free times. Earlier choices are cleared, as the answers that led to them may have changed. */
  function load() {
    Object.assign(vm, { picked: undefined, byDate: undefined, showsMore: false })
    vm.next = dialog.run(() => loading(async () => readSlots(await doctorsService.getAppointmentProviderSlots({
      visit_reason_code: code(), practice_location: practiceLocation.id, return_count: 100, provider: providerId,
      ...isBookingVaccineDose2 && { first_dose_vaccine_type: doseOne.vaccineType, start_date: doseOne.firstApptSlot?.split('T')[0] },
    }, true))))
  }
  // Reading through `vm.next` keeps the watcher working after `load` replaces it. Expected errors
  // don't reach `onFailure`.
  watch(() => vm.next?.error, (error) => {
    if (error && !isExpected(error)) onFailure(refusalOf(error) === noAppointmentSlotAvailableError)
  })

  // If the settings can't be fetched, the empty object makes `earliestDay` use the default waits.
  async function chooseByDate() {
    const settings = isBookingVaccineDose2 ? await dynamicSettingsService.memberDynamicSettings().catch(() => ({})) : {}
    vm.byDate = dialog.run(() => bookAppointmentCtrl({
      providerId, provider: { name: practiceLocation.name }, place: practiceLocation, reason: { code: code() }, title,
      earliestDay: earliestDay(doseOne, settings).format(ISO_DATE_FORMAT), mixPanelParentEvent: '',
      // Only some times of a day are offered, as the vaccine is in short supply.
      countOfDay: () => Math.round(Math.random() * 10) || 2, onFailure: () => onFailure(false),
    }))
  }

  /** The picked time was taken by somebody else. */
  function chooseAgain() {
    vm.picked = undefined
    // Repeats the request without the resets in `load`, so `showsMore` stays as it was.
    void (vm.byDate ? vm.byDate.chooseAgain() : vm.next!.load())
  }
  return vm
}
