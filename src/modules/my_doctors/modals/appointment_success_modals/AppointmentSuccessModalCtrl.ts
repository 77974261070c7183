import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { UrgentCareLocationData } from '@/modules/find_care/modals/urgent_care/scheduleUrgentCareAppointmentModalCtrl'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { AppointmentRecord } from '../../appointments/appointmentRecords'

export interface BookedOptions {
  appointmentId: number
  /** In UTC. */
  slot: string
  visitReasonText?: string
  providerName?: string
  appointmentForSelf?: boolean
  visitorDob?: string
  isUrgentCare?: boolean
  facilityDetails?: UrgentCareLocationData
}
interface Success { options: BookedOptions, mixPanelParentEvent: string, modalInstance: ModalInstance<void> }

const { APP_ROUTES: { APPOINTMENTS }, appointmentTypes, templateUrls } = OV_CONSTANTS

/** The visit is booked. What now? */
export function AppointmentSuccessModalCtrl(
  { appointmentsService, appStorage, commonUtils, mixPanelService, modalService }: Services,
  { mixPanelParentEvent = '', modalInstance, options }: Success,
) {
  const goTo = (state: string) => () => {
    void commonUtils.goToState(state, {}, router.globals.current.name, router.globals.params)
    modalInstance.dismiss()
  }
  const appointment: Partial<AppointmentRecord> = {
    slot: options.slot, appointment_type: appointmentTypes.urgentCare,
    practice_location: { name: options.facilityDetails?.facilityName },
  }
  const appointments = {
    id: 'appointments', text: 'View my appointments', note: 'See what’s coming up.', event: 'Clicked View my appointments',
    open: goTo(APPOINTMENTS.UPCOMING_LIST),
  }
  const reminders = {
    id: 'reminders', text: 'Modify reminders', event: 'Clicked Modify reminders', open: goTo('notification_settings'),
    note: 'Update notification preferences to get text or email reminders.',
  }
  const menu = {
    id: 'menu', text: 'Go to main menu', note: 'Do something else.', event: 'Clicked Go to main menu', open: goTo('dashboard'),
  }
  const preVisit = {
    id: 'pre-visit', text: 'Complete pre-visit form', note: 'Complete your forms online now for a faster check-in later.',
    event: 'Clicked Complete Pre-Visit Form', open() {
      modalInstance.dismiss()
      appointmentsService.openPreVisitForm({
        appointmentId: options.appointmentId, appointmentForSelf: !!options.appointmentForSelf, isUpdate: !!options.isUrgentCare,
        visitorDob: options.visitorDob, mixPanelParentEvent: 'Has your information changed? - ',
      })
    },
  }
  const calendar = {
    id: 'calendar', text: 'Add to external calendar', event: 'Clicked Add to external calendar',
    note: 'Save appointment details to iCal, Google Calendar, Outlook, or Yahoo.',
    open: () => modalService.open({
      templateUrl: templateUrls.addToCalendarModal, controller: 'AddToCalendarCtrl', size: 'SIZE_414',
      windowClass: 'animate-bottom', resolve: { appointmentInfo: appointment },
    }),
  }
  const account = {
    id: 'account', text: 'Create an Account', note: 'Manage and schedule all your appointments in one place.',
    event: 'Success - Clicked Create an account', open() {
      void commonUtils.guestSignUp()
      modalInstance.dismiss()
    },
  }
  const isGuest = appStorage.get('is_guest_session', false)
  return {
    options, isGuest,
    ways: isGuest ? [preVisit, account, menu]
      : options.isUrgentCare ? [preVisit, calendar, reminders] : [preVisit, appointments, reminders, menu],
    track: (event: string) => mixPanelService.trackEvent(mixPanelParentEvent + event),
    close: () => modalInstance.dismiss(),
  }
}
export type AppointmentSuccessModalCtrl = ReturnType<typeof AppointmentSuccessModalCtrl>
