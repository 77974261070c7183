import { computed, reactive, ref } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { endlessList } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import { leaveFor, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import { recordsOf } from '@/core/rest/recordsOf'
import { router } from '@/core/router'
import { whenSent } from '@/core/sending/sending'
import { clock } from '@/core/timers'
import type { AppointmentFilterSelection, AppointmentRecord } from '@/shared/records/appointmentRecords'
import { arrivals, openCancelDialog } from '../changeAppointment'
import { inFull, slotOf } from '../shownAppointment'

const { APP_ROUTES: { APPOINTMENTS: STATES }, APPOINTMENTS_MODE, templateUrls } = OV_CONSTANTS

export function AppointmentsListCtrl({ appointmentsService, commonUtils, mixPanelService, modalService }: Services) {
  const { data: { mode }, name: state } = router.globals.current as { data: { mode: unknown }, name: string }
  const isPast = mode !== APPOINTMENTS_MODE.UPCOMING
  const prefix = `Providers - Appointments - ${isPast ? 'Past' : 'Upcoming'} - `
  commonUtils.updateMixpanelText('Appointments', `Appointments - ${isPast ? 'Past' : 'Upcoming'}`)

  const filter = ref(rememberPlace(state, (): AppointmentFilterSelection => filter.value) ?? {})
  const ask = (page: number) => {
    const { provider, reason, year } = filter.value
    return appointmentsService.getPaginatedAppointmentsList({
      page, asc: !isPast, is_past: isPast, physician_id: provider?.id, year, reason_for_visit_id: reason?.id,
    })
  }
  const list = endlessList(async (page) => {
    if (isPast || page === 1) return ask(page)
    // When visits pass or are canceled, later ones move up to the page before, so load that page again, too.
    const before = await ask(page - 1)
    if (!before.next) return before
    const answer = await ask(page)
    return { ...answer, results: [...recordsOf(before.results), ...recordsOf(answer.results)] }
  })

  // If a cancellation or check-in is still being sent, reload the list afterwards.
  whenSent(() => list.restart())

  const vm = reactive({
    isPast, list, filter, now: clock(), mayChange: mayChange('scheduling'),
    /** Appointments by month, in the platform's order. */
    months: computed(() => {
      const months: Record<string, AppointmentRecord[]> = {}
      for (const row of list.rows) (months[slotOf(row).format('MMMM YYYY')] ??= []).push(row)
      return months
    }),
    ...arrivals(),
    /** Velmont only: clicks beside the link are tracked, too. */
    open({ id: appointmentId }: AppointmentRecord, isByLink: boolean) {
      const event = isByLink ? 'Clicked View appointment details' : isVelmont() && 'Clicked Appointment'
      if (event) mixPanelService.trackEvent(isVelmont() ? event : prefix + event)
      return openPage(STATES.DETAIL, { appointmentId })
    },
    findCare: () => leaveFor('rezirire_landing'),
    cancel(appointment: AppointmentRecord) {
      openCancelDialog(appointment, 'online', prefix).result.then(forDialog(appointment).cancel, () => {})
    },
    confirmAttendance, change, openFilter, applyFilter,
  })

  const choices = loading(() => appointmentsService.getAppointmentFilterChoices({ is_past: isPast }))
  function openFilter() {
    if (!isVelmont()) mixPanelService.trackEvent(`${prefix}Clicked Filters`)
    modalService.open({
      templateUrl: templateUrls.appointmentFilters, controller: 'AppointmentFiltersCtrl',
      resolve: { choices, selection: vm.filter, mixPanelParentEvent: prefix },
    }).result.then(applyFilter, () => {})
  }
  function applyFilter(filter: AppointmentFilterSelection) {
    vm.filter = filter
    restart()
  }
  function restart() {
    list.rows = []
    void list.restart()
  }

  /**
   * Adds callbacks for the dialogs. After a cancellation, an incomplete
   * list reloads. Otherwise its next page would lack the row that moved up.
   */
  const forDialog = (appointment: AppointmentRecord) => ({
    ...appointment, move: restart, cancel: () => list.isComplete ? list.remove(({ id }) => id === appointment.id) : restart(),
  })

  function confirmAttendance(appointment: AppointmentRecord) {
    appointmentsService.appointmentAttendenceConfirmationModal(forDialog(appointment), prefix).result.then((confirmed) => {
      // Look for the row by id, as the list may have reloaded.
      for (const row of list.rows) if (row.id === confirmed) row.ask_for_attendance_confirmation = false
    }, () => {})
  }

  /** Appointments without a reason can only be changed by calling the practice. */
  function change(appointment: AppointmentRecord) {
    if (!appointment.visit_reason_text) return openCancelDialog(appointment, 'call', prefix, { ...inFull(appointment), isVaccineFlow: false })
    return modalService.open({
      templateUrl: templateUrls.appointmentDetailsOptions, controller: 'AppointmentDetailsOptionsModalCtrl',
      resolve: { appointment: forDialog(appointment), mixPanelParentEvent: prefix },
    })
  }
  return vm
}
export type AppointmentsListCtrl = ReturnType<typeof AppointmentsListCtrl>
