import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { latest } from '@/core/latest'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import type { SupportAppointment } from '../supportService'
import { supportDays } from './supportDays'
import type { SupportDay } from './supportDays'

const { ISO_DATETIME_FORMAT, templateUrls } = OV_CONSTANTS
export const eventOf = (name: string) => isVelmont() ? name : `Support - Schedule a Call - ${name}`

/** Calls with the support team: those that are booked, and the days on which one can be. */
export function SupportScheduleCallCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, mixPanelService, modalService, supportService } = services
  const newestCalls = latest()
  const vm = reactive({
    isLoading: true,
    myAppointments: [] as SupportAppointment[],
    calendar: [] as SupportDay[],
    errorMessage: '',
    successMessage: '',
    isBack: !!readWayBack().back,
    book, cancel,
    goBack() {
      mixPanelService.trackEvent(eventOf('Clicked Back'))
      void leadBack('support')
    },
  })

  async function loadCalls() {
    try {
      vm.myAppointments = await newestCalls(supportService.getAppointments())
    } catch { vm.errorMessage = translate('An error occurred while loading your appointments.') }
  }
  async function loadDays() {
    try {
      const { schedules: { schedules: [schedule] } } = await latest()(supportService.getSupportCalendar())
      vm.calendar = supportDays(schedule!)
    } catch { vm.errorMessage = translate('Sorry, an error occurred while loading the Schedule') }
  }

  async function book(day: SupportDay) {
    mixPanelService.trackEvent(eventOf('Selected New Appointment'))
    await modalService.open({
      templateUrl: templateUrls.selectSupportCallTime, controller: 'SelectSupportCallTimeCtrl',
      resolve: {
        calendarDate: day, appointmentType: params.appointment_type as string | undefined,
        myAppointments: vm.myAppointments.filter(({ start }) => moment(start).isSame(day.startDateTime, 'day')),
      },
    }).result.catch(() => {})
    Object.assign(vm, { errorMessage: '', successMessage: '' })
    await loadCalls()
  }

  async function cancel(appointment: SupportAppointment) {
    if (isVelmont()) mixPanelService.trackEvent('Clicked Remove Appointment')
    Object.assign(vm, { errorMessage: '', successMessage: '' })
    const dialog = modalService.open({
      templateUrl: templateUrls.cancelAppointment, controller: 'cancelAppointemntModalCtrl', resolve: { appointment },
    })
    try { await dialog.result } catch { return }
    vm.successMessage = `${translate('You have cancelled your appointment for:')} ${moment(appointment.start).format(ISO_DATETIME_FORMAT)}`
    await loadCalls()
  }

  if (isVelmont()) commonUtils.updateMixpanelText('Support', 'Schedule a Call')
  void Promise.all([loadCalls(), loadDays()]).then(() => { vm.isLoading = false })
  return vm
}
export type SupportScheduleCallCtrl = ReturnType<typeof SupportScheduleCallCtrl>
