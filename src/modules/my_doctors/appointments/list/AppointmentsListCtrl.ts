import { computed, reactive, ref } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { mayChange } from '@/core/guard/mayChange'
import { endlessList } from '@/core/loading/endlessList'
import { loading } from '@/core/loading/loading'
import type { Loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import { rememberPlace } from '@/core/rememberPlace'
import { router } from '@/core/router'
import type { Markup } from '@/core/texts/markup'
import type { AppointmentFilterChoices, AppointmentFilterSelection, AppointmentRecord } from '../appointmentRecords'
import { checkIn, failureOf, openCancelDialog } from '../changeAppointment'
import { clock, slotOf } from '../shownAppointment'

const { APP_ROUTES: { APPOINTMENTS: STATES }, APPOINTMENTS_MODE, templateUrls } = OV_CONSTANTS

/** The member's appointments to come, or the past ones. */
export function AppointmentsListCtrl({ appointmentsService, commonUtils, mixPanelService, modalService }: Services) {
  const { data: { mode }, name: state } = router.globals.current as { data: { mode: unknown }, name: string }
  const isPast = mode !== APPOINTMENTS_MODE.UPCOMING
  const prefix = `Providers - Appointments - ${isPast ? 'Past' : 'Upcoming'} - `
  commonUtils.updateMixpanelText('Appointments', `Appointments - ${isPast ? 'Past' : 'Upcoming'}`)

  const filter = ref(rememberPlace(state, (): AppointmentFilterSelection => filter.value) ?? {})
  const list = endlessList((page) => {
    const { provider, reason, year } = filter.value
    return appointmentsService.getPaginatedAppointmentsList({
      page, asc: !isPast, is_past: isPast, physician_id: provider?.id, year, reason_for_visit_id: reason?.id,
    })
  })

  const vm = reactive({
    isPast, list, filter, now: clock(), mayChange: mayChange('scheduling'),
    /** The platform decides on the order. */
    months: computed(() => {
      const months: Record<string, AppointmentRecord[]> = {}
      for (const row of list.rows) (months[slotOf(row).format('MMMM YYYY')] ??= []).push(row)
      return months
    }),
    arriving: undefined as number | undefined,
    apiError: undefined as Markup | undefined,
    track: (event: string) => mixPanelService.trackEvent(isVelmont() ? event : prefix + event),
    open: ({ id: appointmentId }: AppointmentRecord) => commonUtils.goToState(STATES.DETAIL, { appointmentId }, state, {}),
    findCare: () => commonUtils.goToState('rezirire_landing'),
    confirmAttendance, arrive, change, openFilter, applyFilter,
  })

  let choices: Loading<AppointmentFilterChoices> | undefined
  function openFilter() {
    choices ??= loading(() => appointmentsService.getAppointmentFilterChoices({ is_past: isPast }))
    if (!isVelmont()) mixPanelService.trackEvent(`${prefix}Clicked Filters`)
    modalService.open<AppointmentFilterSelection>({
      templateUrl: templateUrls.appointmentFilters, controller: 'AppointmentFiltersCtrl', windowClass: 'animate-bottom',
      size: 'SIZE_414', resolve: { choices, selection: vm.filter, mixPanelParentEvent: prefix },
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

  /** With what the dialogs do to the list. */
  const forDialog = (appointment: AppointmentRecord) => ({
    ...appointment, move: restart, cancel: () => list.remove(({ id }) => id === appointment.id),
  })

  function confirmAttendance(appointment: AppointmentRecord) {
    appointmentsService.appointmentAttendenceConfirmationModal(forDialog(appointment), prefix).result.then(() => { appointment.ask_for_attendance_confirmation = false }, () => {})
  }

  async function arrive(appointment: AppointmentRecord) {
    vm.apiError = undefined
    vm.arriving = appointment.id
    try {
      await checkIn(appointment)
    } catch (error) {
      vm.apiError = failureOf(error,
        'An error occurred while checking in. [[linkStart]]Please refresh[[linkEnd]]. If problem persists, please contact us at [[email]].')
    }
    vm.arriving = undefined
  }

  /** Without a reason nobody knows here what it is: the practice does. */
  function change(appointment: AppointmentRecord) {
    if (!appointment.visit_reason_text) return openCancelDialog(appointment, 'call', prefix)
    return modalService.open({
      templateUrl: templateUrls.appointmentDetailsOptions, controller: 'AppointmentDetailsOptionsModalCtrl',
      size: 'SIZE_414', windowClass: 'animate-bottom',
      resolve: { appointment: forDialog(appointment), mixPanelParentEvent: prefix },
    })
  }
  return vm
}
export type AppointmentsListCtrl = ReturnType<typeof AppointmentsListCtrl>
