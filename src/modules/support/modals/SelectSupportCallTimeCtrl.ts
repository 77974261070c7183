import type { Moment } from 'moment'
import { reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { freeTimes, teamDate } from '../support_schedule_call/supportDays'
import type { SupportDay } from '../support_schedule_call/supportDays'
import { eventOf } from '../support_schedule_call/SupportScheduleCallCtrl'
import type { SupportAppointment } from '../supportService'

interface Inputs {
  calendarDate: SupportDay
  /** The member's other calls of that day. */
  myAppointments: SupportAppointment[]
  appointmentType?: string
  modalInstance: ModalInstance
}

const { GOOGLE_DATE_FORMAT, settings: { BAD_REQUEST }, SUPPORT_CALL_DURATION } = OV_CONSTANTS
const NUMBER_AND_TIME = 'What\'s the best number to reach you?'
const MESSAGE = 'Briefly tell us how we can help you...'

/** Books a call: the number and the time, then what it is about. */
export function SelectSupportCallTimeCtrl(
  { commonUtils, mixPanelService, profileService, supportService }: Services,
  { appointmentType, calendarDate, modalInstance, myAppointments }: Inputs,
) {
  const form = useForm()
  const vm = reactive({
    form,
    phone: loading(loadPhone),
    times: loading(loadTimes),
    booking: sending(failure, { form, outcomes: { [BAD_REQUEST]: chooseAnew } }),
    isBooked: false,
    day: calendarDate.startDateTime,
    phoneNumber: '',
    reason: '',
    appointmentStartTime: undefined as Moment | undefined,
    choose, book,
    track: (event: string) => { mixPanelService.trackEvent(eventOf(`${MESSAGE} - ${event}`)) },
    cancel() {
      vm.track('Clicked Cancel')
      modalInstance.dismiss()
    },
    done() {
      mixPanelService.trackEvent(eventOf('You have successfully booked your support call - Clicked View Appointments'))
      modalInstance.close()
    },
  })

  async function loadPhone(): Promise<void> {
    const { phone } = await profileService.prePopulateProfile<{ phone?: string | null }>()
    const number = commonUtils.nationalPhone(phone) ?? ''
    // Only fill in US numbers: the team can't call abroad.
    if (/^\d{10}$/.test(number)) vm.phoneNumber ||= number
  }
  async function loadTimes(): Promise<Moment[]> {
    const { events } = await supportService.checkExistingCalendarEvents(teamDate(calendarDate))
    return freeTimes(calendarDate, [...events.items.map(({ start }) => start.dateTime), ...myAppointments.map(({ start }) => start)])
  }

  function failure() { return translate('Oops! There was an error while scheduling your appointment.') }
  /** Somebody else may have taken the time meanwhile: the member picks another one, and the message stays. */
  function chooseAnew(error: ApiError) {
    backToTimes()
    return Object.values(refusalsOf(error)).join(' ') || failure()
  }
  function backToTimes() {
    vm.appointmentStartTime = undefined
    void vm.times.load()
  }
  /** The dialog may have been open so long that a time has passed. */
  function isTooLate(time: Moment) {
    if (freeTimes(calendarDate, []).some((free) => free.isSame(time))) return false
    backToTimes()
    vm.booking.failure = translate('We’re sorry, this time is no longer available. Please choose another time.')
    return true
  }

  function choose(time: Moment) {
    if (!vm.form.valid || isTooLate(time)) return
    mixPanelService.trackEvent(eventOf(`${NUMBER_AND_TIME} - Selected ${isVelmont() ? 'Time' : 'Appointment Time Slot'}`))
    vm.appointmentStartTime = time
    vm.booking.failure = undefined
    vm.form.submitted = false
  }
  backBySteps(() => !vm.appointmentStartTime || vm.isBooked, () => { if (!vm.booking.isSending) vm.appointmentStartTime = undefined }, modalInstance)
  // The form can't warn about unsaved input itself: in the other step its field is gone.
  askToLeave(() => !!vm.reason && !vm.isBooked, modalInstance)

  async function book(): Promise<void> {
    const time = vm.appointmentStartTime
    // Enter submits the form even in the first step, where no time is chosen yet.
    if (!time) return
    vm.track('Clicked Submit')
    if (isTooLate(time)) return
    const start = time.clone().utc()
    const phone = commonUtils.nationalPhone(vm.phoneNumber)
    const call = {
      start: start.format(GOOGLE_DATE_FORMAT), end: start.clone().add(SUPPORT_CALL_DURATION).format(GOOGLE_DATE_FORMAT),
      phone_number: phone, summary: vm.reason, location: translate('Call user at [[phone]]', { phone }),
      ...appointmentType && { appointment_type: appointmentType }, event_id: 'Default Event Id',
    }
    const success = translate('You have scheduled your appointment with [[company]] support!', { company: Orvia.rootScope.parentCompanyName })
    return vm.booking.send(() => supportService.scheduleCall(call), () => {
      // Set the time that was sent: the member may have chosen another one since.
      Object.assign(vm, { appointmentStartTime: time, isBooked: true })
      commonUtils.showSuccessToast(success)
    }, { success, entry: call, found: async () => (await supportService.getAppointments()).find((booked) => moment.utc(booked.start).isSame(start)) })
  }
  return vm
}
export type SelectSupportCallTimeCtrl = ReturnType<typeof SelectSupportCallTimeCtrl>
