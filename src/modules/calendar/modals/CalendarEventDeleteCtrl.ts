/*
 * Runs the dialog that deletes a calendar event, either a single one or occurrences of a repeating
 * one. `confirm` sends the request through `deleting`, and only its success tracks the deletion,
 * closes the dialog, shows a toast and leads back to the events list. After a failure the dialog
 * stays open, with a text from `reasonOf`.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { deviceTimezone } from '../calendarFilter'
import type { UpdateOption } from '../calendarRecords'
import { reasonOf } from '../eventFacts'

/**
 * The screen that opens the dialog passes these values as `resolve`, except for `modalInstance`.
 * `creator` is missing if the event had no data then, and counts as false.
 */
interface Deletion {
  isRecurringEvent: boolean
  event_id: string
  event_datetime: string
  creator?: boolean
  modalInstance: ModalInstance
}
const {
  ALL_EVENT, DELETE_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, HEALTH_CALENDAR_EVENTS_OPTION_MIXPANEL_TEXT: OCCURRENCES,
  ROUTE_STATES: { HEALTH_CALENDAR_EVENTS_LIST },
} = OV_CONSTANTS

export function CalendarEventDeleteCtrl(
  { calendarService, commonUtils, mixPanelService }: Services,
  { creator, event_datetime, event_id, isRecurringEvent, modalInstance }: Deletion,
) {
  const vm = reactive({
    isCreator: !!creator, option: ALL_EVENT as UpdateOption | undefined,
    deleting: sending((error) => reasonOf(error, translateMarkup(
      'Error occurred while deleting event. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')), { form: useForm() }),
    confirm() {
      // Read once before sending, so that the tracked occurrences match the request even if the
      // choice changes meanwhile.
      const option = vm.option!
      // A single event is deleted by its id alone; the option and the time matter only for a
      // repeating one.
      return vm.deleting.send(() => isRecurringEvent
        ? calendarService.deleteRecurringEvent(event_id, { device_timezone: deviceTimezone(), option, event_datetime })
        : calendarService.deleteSingleEvent(event_id), () => {
        mixPanelService.trackEvent(DELETE_HEALTH_CALENDAR_EVENT_MIXPANEL_TEXT, isRecurringEvent
          ? { event_type: 'Recurring', occurrences: OCCURRENCES[option] } : { event_type: 'Single' })
        modalInstance.close()
        commonUtils.showSuccessToast(translate('Event deleted'))
        void leadBack(HEALTH_CALENDAR_EVENTS_LIST, {}, { replace: true })
      }, { success: translate('Event deleted') })
    },
    // Dismisses the dialog without sending anything.
    cancel: () => modalInstance.dismiss(),
  })
  return vm
}
export type CalendarEventDeleteCtrl = ReturnType<typeof CalendarEventDeleteCtrl>
