import { onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { clock } from '@/core/timers'
import { readWayBack } from '@/core/wayBack'
import { isMobileView } from '@/shared/commonUtils/device/isMobileView'
import { visitClientPortal } from '@/shared/commonUtils/member/openClientPortalLink'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'
import type { PreVisitRegistration } from '../../pre_visit_appointment_sched_form/preVisitRecords'
import { arrivals, loadReschedule, openCancelDialog, openReschedule } from '../changeAppointment'
import { isCanceled, isUrgentCare } from '../shownAppointment'

const { APP_ROUTES: { APPOINTMENTS: STATES }, templateUrls } = OV_CONSTANTS
const PREFIX = 'Appointments - Appointment Details - '

interface Wanted { appointmentId?: number, appointmentNumber?: string, params?: string }

export function AppointmentsDetailsCtrl(
  { appointmentsService, commonUtils, mixPanelService, modalService }: Services, { params }: ScreenInputs,
) {
  const { appointmentId, appointmentNumber } = params as Wanted
  const vm = reactive({
    appointment: loading(async () => {
      if (appointmentId) void readAnswers(appointmentId)
      const appointment = await appointmentsService.getAppointmentDetails(appointmentId, appointmentNumber)
      if (!appointmentId) void readAnswers(appointment.id)
      return appointment
    }),
    /** Answers to the pre-visit form, maybe of an earlier visit. Only for the link's text. */
    answers: undefined as PreVisitRegistration | undefined,
    now: clock(), mayChange: mayChange('scheduling'),
    ...arrivals(),
    rescheduling: sending(() => translateMarkup(
      'Sorry, an error occurred while loading data. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].'), { isQuestion: true }),
    track, goBack, showWay, confirmAttendance, addToCalendar, editContext, openPreVisitForm, cancel,
    reschedule(appointment: AppointmentRecord) {
      commonUtils.updateMixpanelText('Appointments', 'Appointment Details - Reschedule appointment')
      return vm.rescheduling.send(() => loadReschedule(appointment, `${PREFIX}Reschedule Appointment - `, reload), (reschedule) => {
        // Skip the dialog if the appointment was canceled meanwhile, or another dialog is open.
        if (!isCanceled(appointment) && !modalService.stack.length) openReschedule(reschedule)
      })
    },
    /** Only some clients have a page for visit summaries. */
    openSummary: THEME_CONSTANTS.SSO_URLS?.VISIT_SUMMARY
      && (() => visitClientPortal(THEME_CONSTANTS.SSO_URLS!.VISIT_SUMMARY)),
  })

  Orvia.listen('appointmentRegistered', (id) => {
    if (vm.appointment.data?.id === id) vm.appointment.data.is_registered = true
  })
  // After a change the page reloads, and then starts at the top.
  history.scrollRestoration = 'manual'
  onScopeDispose(() => { history.scrollRestoration = 'auto' })

  /** Clears the appointment first, so that nobody acts on its old time. */
  function reload() {
    vm.appointment.data = undefined
    void vm.appointment.load()
  }
  whenSent(reload)

  async function readAnswers(id: number) {
    vm.answers = await appointmentsService.getRegistrationData(id).then(({ registration_data }) => registration_data, () => ({}))
  }

  function track(event: string) { mixPanelService.trackEvent(isVelmont() ? event : PREFIX + event) }

  function goBack() {
    mixPanelService.trackEvent('Clicked back')
    // On phones, editions other than Velmont send a second event.
    if (!isVelmont() && isMobileView()) track('Clicked Back')
    const isFromAnother = [STATES.DETAIL, STATES.DETAIL_USING_APPOINTMENT_NUMBER].some((page) => page === readWayBack().back)
    void leadBack(STATES.UPCOMING_LIST, {}, isFromAnother ? { to: {} } : {})
  }

  function showWay({ practice_location }: AppointmentRecord) {
    track(isVelmont() ? 'Clicked Address' : 'Clicked on address link')
    const { address_line_1, address_line_2, city, latitude, longitude, state, zipcode } = practice_location!
    const address = [address_line_1, address_line_2, city, state, zipcode].filter(Boolean).join(', ')
    void commonUtils.openMapsModal(latitude!, longitude!, undefined, `${translate('Start your drive to')} ${address}`)
  }

  /** Changes the record on the page. A reload may have replaced it since the dialog opened. */
  const change = (changed: Partial<AppointmentRecord>) => { Object.assign(vm.appointment.data ?? {}, changed) }
  const markCanceled = () => change({ is_cancelled: true, appt_status: undefined })

  function confirmAttendance(appointment: AppointmentRecord) {
    appointmentsService.appointmentAttendenceConfirmationModal(
      { ...appointment, cancel: markCanceled, move: reload }, PREFIX,
    ).result.then(() => change({ ask_for_attendance_confirmation: false }), () => {})
  }

  function addToCalendar(appointmentInfo: AppointmentRecord) {
    track('Clicked Add to external calendar')
    modalService.open({
      templateUrl: templateUrls.addToCalendarModal, controller: 'AddToCalendarCtrl', resolve: { appointmentInfo },
    })
  }

  function editContext(appointmentInfo: AppointmentRecord) {
    track('Clicked Edit')
    modalService.open({
      templateUrl: templateUrls.additionalAppointmentInfo, controller: 'EditAppointmentContextCtrl', resolve: { appointmentInfo },
    }).result.then((appointment_context) => change({ appointment_context }), () => {})
  }

  function openPreVisitForm(appointment: AppointmentRecord) {
    track(isVelmont() && appointment.is_registered ? 'Clicked Edit' : 'Clicked Complete pre-visit form')
    appointmentsService.openPreVisitForm({
      appointment, isUpdate: !!appointment.is_registered, mixPanelParentEvent: isVelmont() ? 'Pre-visit Form - ' : PREFIX,
    })
  }

  function cancel(appointment: AppointmentRecord) {
    track('Clicked Cancel appointment')
    const isOnline = isVelmont() || appointment.appointment_type
    openCancelDialog(appointment, isUrgentCare(appointment) ? 'urgentCare' : isOnline ? 'online' : 'call', PREFIX)
      .result.then(markCanceled, () => {})
  }
  return vm
}
export type AppointmentsDetailsCtrl = ReturnType<typeof AppointmentsDetailsCtrl>
