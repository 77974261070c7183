import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import type { ModalInstance } from '@/shared/modal/modalService'
import { calendarFailure } from '../calendarFailure'
import { deviceTimezone } from '../calendarFilter'
import type { UpdateOption } from '../calendarRecords'

interface Deletion {
  isRecurringEvent: boolean
  event_id: string
  event_datetime: string
  creator?: boolean
  wayBack?: string
  modalInstance: ModalInstance<void>
}
const {
  ALL_EVENT, DELETE_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, HEALTH_CALENDAR_EVENTS_OPTION_MIXPANEL_TEXT: OCCURRENCES,
  ROUTE_STATES: { HEALTH_CALENDAR_EVENTS_LIST },
} = OV_CONSTANTS

export function CalendarEventDeleteCtrl(
  { calendarService, commonUtils, mixPanelService }: Services,
  { creator, event_datetime, event_id, isRecurringEvent, modalInstance, wayBack }: Deletion,
) {
  const vm = reactive({
    isCreator: !!creator, option: ALL_EVENT as UpdateOption | undefined, isBusy: false, apiError: undefined as Markup | string | undefined,
    async confirm() {
      vm.apiError = undefined
      vm.isBusy = true
      try {
        if (isRecurringEvent) {
          await calendarService.deleteRecurringEvent(event_id, { device_timezone: deviceTimezone(), option: vm.option!, event_datetime })
        } else await calendarService.deleteSingleEvent(event_id)
        mixPanelService.trackEvent(DELETE_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, isRecurringEvent
          ? { event_type: 'Recurring', occurrences: OCCURRENCES[vm.option!] } : { event_type: 'Single' })
        modalInstance.close()
        void commonUtils.goBackToState(wayBack, HEALTH_CALENDAR_EVENTS_LIST, {}, { snackbarText: 'Event deleted' })
      } catch (error) {
        vm.apiError = calendarFailure(error,
          'Error occurred while deleting event. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
      }
      vm.isBusy = false
    },
    cancel: () => modalInstance.dismiss(),
  })
  return vm
}
export type CalendarEventDeleteCtrl = ReturnType<typeof CalendarEventDeleteCtrl>
