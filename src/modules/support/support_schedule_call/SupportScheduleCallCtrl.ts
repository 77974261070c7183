/*
 * Shows the booked support calls and the days on which new ones can be booked. The days hold back
 * until the booked calls have loaded or `PATIENCE` has run out. Booking and canceling happen in
 * dialogs, after which the appointments are loaded again, so the list comes from the platform.
 * `cancel()` sets the success message, and the next booking or canceling clears it.
 */
import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { within } from '@/core/timers'
import { readWayBack } from '@/core/wayBack'
import type { SupportAppointment } from '../supportService'
import { supportDays } from './supportDays'
import type { SupportDay } from './supportDays'

const { templateUrls } = OV_CONSTANTS
const PATIENCE = 3_000
/**
 * Shared with the cancel dialog. "Clicked Back" stays as it is under `isVelmont()` and otherwise
 * becomes "Support - Schedule a Call - Clicked Back".
 */
export const eventOf = (name: string) => isVelmont() ? name : `Support - Schedule a Call - ${name}`

/** Calls with the support team: the booked ones, and the days to book one. */
export function SupportScheduleCallCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, mixPanelService, modalService, supportService } = services
  const vm = reactive({
    myAppointments: loading(() => supportService.getAppointments()),
    calendar: loading(async () => {
      // `vm` is read only after this await, when `reactive()` has returned and `vm` is set.
      const { schedules } = await supportService.getSupportCalendar()
      // Booked calls would push the days down, so the days wait for them, at most for `PATIENCE`.
      if (vm.myAppointments.isLoading) {
        // `isLoading` was true just now, so its next change means that loading has ended. Without
        // the check before, the watcher could wait for a change that doesn't come.
        await within(PATIENCE, new Promise((answered) => { watch(() => vm.myAppointments.isLoading, answered, { once: true }) }))
      }
      return supportDays(schedules.schedules[0]!)
    }),
    successMessage: '',
    isBack: !!readWayBack().back,
    book, cancel,
    goBack() {
      mixPanelService.trackEvent(eventOf('Clicked Back'))
      void leadBack('support')
    },
  })

  // The dialog gets the calls from the day's start up to, but not including, its end: with 9:00 to
  // 17:00, one at 9:00 belongs and one at 17:00 doesn't. However the dialog ends, the appointments
  // are loaded again.
  async function book(day: SupportDay) {
    mixPanelService.trackEvent(eventOf('Selected New Appointment'))
    await modalService.open({
      templateUrl: templateUrls.selectSupportCallTime, controller: 'SelectSupportCallTimeCtrl',
      resolve: {
        calendarDate: day, appointmentType: params.appointment_type as string | undefined,
        // Compare times, not dates: in some time zones midnight falls into the team's day.
        myAppointments: (vm.myAppointments.data ?? []).filter(({ start }) =>
          moment.utc(start).isBetween(day.startDateTime, day.endDateTime, undefined, '[)')),
      },
    }).result.catch(() => {})
    vm.successMessage = ''
    await vm.myAppointments.load()
  }

  async function cancel(appointment: SupportAppointment) {
    if (isVelmont()) mixPanelService.trackEvent('Clicked Remove Appointment')
    vm.successMessage = ''
    const dialog = modalService.open({
      templateUrl: templateUrls.cancelAppointment, controller: 'cancelAppointemntModalCtrl', resolve: { appointment },
    })
    // The dialog itself cancels the call before it closes. A dismissal rejects, and then nothing
    // more changes here.
    try { await dialog.result } catch { return }
    vm.successMessage = `${translate('You have cancelled your appointment for:')} ${Orvia.filters.toLocalTime(appointment.start, 'MM/DD/YYYY hh:mm a')}`
    // Takes the canceled call out of the list at once, rather than after the reload.
    vm.myAppointments.data = undefined
    await vm.myAppointments.load()
  }

  whenSent(() => vm.myAppointments.load())
  if (isVelmont()) commonUtils.updateMixpanelText('Support', 'Schedule a Call')
  return vm
}
export type SupportScheduleCallCtrl = ReturnType<typeof SupportScheduleCallCtrl>
