import type { Moment } from 'moment'
import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { focusNewPage } from '@/core/focusPage'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { refusalsOf } from '@/core/rest/refusals'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import { useForm } from '@/shared/forms/useForm'
import { eventOf } from '../support_schedule_call/SupportScheduleCallCtrl'
import { freeTimes } from '../support_schedule_call/supportDays'
import type { SupportDay } from '../support_schedule_call/supportDays'
import type { SupportAppointment } from '../supportService'

interface Inputs {
  calendarDate: SupportDay
  /** The member's other calls of that day. */
  myAppointments: SupportAppointment[]
  appointmentType?: string
  modalInstance: ModalInstance
}

const { GOOGLE_DATE_FORMAT, ISO_DATE_FORMAT, SUPPORT_CALL_DURATION } = OV_CONSTANTS
const NUMBER_AND_TIME = 'What\'s the best number to reach you?'
const MESSAGE = 'Briefly tell us how we can help you...'

/** Books a call: the number and the time, then what it is about. */
export function SelectSupportCallTimeCtrl(
  { commonUtils, mixPanelService, profileService, supportService }: Services,
  { appointmentType, calendarDate, modalInstance, myAppointments }: Inputs,
) {
  const vm = reactive({
    form: useForm(),
    isLoading: true,
    isBooked: false,
    errorMessage: '',
    day: calendarDate.startDateTime,
    phoneNumber: '',
    reason: '',
    availableAppointments: [] as Moment[],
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

  async function loadPhone() {
    try {
      const { phone } = await latest()(profileService.prePopulateProfile<{ phone?: string | null }>())
      vm.phoneNumber ||= commonUtils.nationalPhone(phone) ?? ''
    } catch { vm.errorMessage = translate('An error occurred while loading phone number.') }
  }
  async function loadTimes() {
    try {
      const { events } = await latest()(supportService.checkExistingCalendarEvents(calendarDate.startDateTime.format(ISO_DATE_FORMAT)))
      const taken = [...events.items.map(({ start }) => start.dateTime), ...myAppointments.map(({ start }) => start)]
      vm.availableAppointments = freeTimes(calendarDate, taken)
    } catch { vm.errorMessage = translate('An error occurred while trying to load up the available appointment times.') }
  }

  function choose(time: Moment) {
    if (!vm.form.valid) return
    mixPanelService.trackEvent(eventOf(`${NUMBER_AND_TIME} - Selected ${isVelmont() ? 'Time' : 'Appointment Time Slot'}`))
    vm.appointmentStartTime = time
  }

  async function book() {
    vm.track('Clicked Submit')
    vm.errorMessage = ''
    const start = vm.appointmentStartTime!.clone().utc()
    try {
      await latest()(supportService.scheduleCall({
        start: start.format(GOOGLE_DATE_FORMAT), end: start.clone().add(SUPPORT_CALL_DURATION).format(GOOGLE_DATE_FORMAT),
        phone_number: vm.phoneNumber, summary: vm.reason, location: translate('Call user at [[phone]]', { phone: vm.phoneNumber }),
        ...appointmentType && { appointment_type: appointmentType }, event_id: 'Default Event Id',
      }))
    } catch (error) {
      vm.errorMessage = refusalsOf(error)[''] ?? translate('Oops! There was an error while scheduling your appointment.')
      return
    }
    vm.isBooked = true
    commonUtils.showSuccessToast(translate('You have scheduled your appointment with [[company]] support!', {
      company: Orvia.rootScope.parentCompanyName,
    }))
  }

  // What was pressed is gone with its step; the dialog takes the focus.
  watch(() => [vm.appointmentStartTime, vm.isBooked], focusNewPage)
  void Promise.all([loadPhone(), loadTimes()]).then(() => { vm.isLoading = false })
  return vm
}
export type SelectSupportCallTimeCtrl = ReturnType<typeof SelectSupportCallTimeCtrl>
