import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'
import { isUrgentCare, isVaccination } from '../../appointments/shownAppointment'
import type { PreVisitRegistration } from '../../pre_visit_appointment_sched_form/preVisitRecords'
import { nextSteps } from './nextSteps'
import type { NextStep } from './nextSteps'

interface Success {
  appointment: AppointmentRecord
  /** If missing, the session says whether this is a guest. */
  isGuest?: boolean
  mixPanelParentEvent?: string
  modalInstance: ModalInstance
}

const { templateUrls } = OV_CONSTANTS

export function AppointmentSuccessModalCtrl(
  { $featureFlags, $googleTagManager, appointmentsService, appStorage, commonUtils, mixPanelService, modalService }: Services,
  { appointment, isGuest = appStorage.get('is_guest_session', false), mixPanelParentEvent = '', modalInstance }: Success,
) {
  const isUrgent = isUrgentCare(appointment)
  /** Whether the visit is the member's own. For others, ignore the earlier answers, which may be the member's. */
  const isOwn = appointment.appointment_for_self !== false
  const isShot = isVaccination(appointment)
  if (isUrgent && $featureFlags.fetchedFeatureFlags.allowConversionTracking) {
    $googleTagManager.trackEvent('bookedUrgentCareAppFromExternalRedirect')
  }
  if (isUrgent) commonUtils.updateMixpanelText('Appointments', 'Appointments')
  else if (!isVelmont()) commonUtils.updateMixpanelText('COVID-19 Vaccines', 'Success!')

  const { account, appointments, menu, reminders } = nextSteps(modalInstance)
  const form: NextStep = {
    id: 'pre-visit', text: 'Complete pre-visit form', note: 'Complete your forms online now for a faster check-in later.',
    event: `Clicked Complete ${isShot ? 'pre-registration form' : isGuest ? 'pre-visit form' : 'Pre-Visit Form'}`,
    open: () => openForm(isUrgent && isOwn),
  }
  const review: NextStep = {
    id: 'pre-visit', text: isUrgent ? 'Review your pre-visit info' : 'View Your Pre-Visit Form',
    note: 'Update any information that has changed since your last appointment.',
    event: `Clicked ${isUrgent ? 'Review your pre-visit info' : 'View Your Pre-Visit Form'}`, open: openReview,
  }
  const calendar: NextStep = {
    id: 'calendar', text: 'Add to external calendar', event: 'Clicked Add to external calendar',
    note: 'Save appointment details to iCal, Google Calendar, Outlook, or Yahoo.', open: () => modalService.open({
      templateUrl: templateUrls.addToCalendarModal, controller: 'AddToCalendarCtrl', resolve: { appointmentInfo: appointment },
    }),
  }

  const vm = reactive({
    appointment, isGuest, isShot,
    /** If the answers fail to load, the form counts as empty. */
    registration: loading((): Promise<PreVisitRegistration> => appointmentsService.getRegistrationData(appointment.id)
      .then(({ registration_data }) => registration_data, () => ({}))),
    steps: computed((): NextStep[] => {
      const isKnown = isOwn && Object.keys(vm.registration.data ?? {}).length > 0
      if (isGuest) return [form, account, menu].map((step) => ({ ...step, event: `Success - ${step.event}` }))
      if (isUrgent) return [isKnown ? review : form, calendar, { ...reminders, note: 'Update notification preferences to get reminders about appointments.' }]
      if (isShot) return [form, appointments, reminders, { ...menu, event: 'Clicked Go to Main menu' }]
      return [isKnown ? review : form, appointments, reminders, menu]
    }),
    track: (event: string) => mixPanelService.trackEvent(isShot ? event : mixPanelParentEvent + event),
    close: () => modalInstance.dismiss(),
  })

  function openForm(isUpdate: boolean) {
    modalInstance.dismiss()
    appointmentsService.openPreVisitForm({ appointment, isUpdate, mixPanelParentEvent: 'Has your information changed? - ' })
  }
  function openReview() {
    modalInstance.dismiss()
    modalService.open({
      templateUrl: templateUrls.preVisitDataConfirmationModal, controller: 'PreVisitFormDataConfirmationModalCtrl',
      resolve: { appointment, registration: vm.registration.data! },
    })
  }
  return vm
}
export type AppointmentSuccessModalCtrl = ReturnType<typeof AppointmentSuccessModalCtrl>
