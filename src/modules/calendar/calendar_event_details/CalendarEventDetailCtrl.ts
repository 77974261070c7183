/*
 * Loads one calendar event for its detail screen and offers the ways on from it: back, add, edit
 * and remove. The route parameters settle at creation whether the event repeats, and loading,
 * editing and deleting follow that one decision. The event is loaded again through `whenSent`. If
 * the error then is a 404, the watcher may leave for the events list.
 */
import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { deviceTimezone } from '../calendarFilter'

/** Identifies the event, and the occurrence of a repeating one. */
export interface EventParams { event_id?: string, event_datetime?: string, recurring?: string | boolean, params?: string }

const {
  ROUTE_STATES: { ADD_EDIT_CALENDAR_EVENT, CALENDAR_EVENT_DETAIL, HEALTH_CALENDAR_EVENTS_LIST }, settings: { NOT_FOUND }, templateUrls,
} = OV_CONSTANTS

/**
 * The flag may be the boolean `true` or the text 'true', and `String` makes them equal. A missing
 * flag becomes 'undefined' and counts as not repeating.
 */
export const isRepeating = ({ recurring }: EventParams) => String(recurring) === 'true'

export function CalendarEventDetailCtrl({ calendarService, modalService }: Services, { params }: ScreenInputs) {
  const wanted = params as EventParams
  const { event_datetime = '', event_id = '' } = wanted
  const isRecurring = isRepeating(wanted)

  const vm = reactive({
    mayChange: mayChange('healthCalendar'),
    event: loading(() => {
      const device_timezone = deviceTimezone()
      return isRecurring ? calendarService.getRecurringEvent(event_id, { device_timezone, event_datetime })
        : calendarService.getSingleEvent(event_id, { device_timezone })
    }),
    back: () => { void leadBack(HEALTH_CALENDAR_EVENTS_LIST) },
    add: () => openPage(ADD_EDIT_CALENDAR_EVENT),
    // Spreading `false` adds nothing, so a single event is edited without `recurring` and
    // `event_datetime`.
    edit: () => openPage(ADD_EDIT_CALENDAR_EVENT, {
      page: 'edit', event_id, ...isRecurring && { recurring: true, event_datetime },
    }),
    // `creator` is read when the dialog opens, not when the screen does, and is undefined if there
    // is no event data by then.
    remove: () => modalService.open({
      templateUrl: isRecurring ? templateUrls.deleteRecurringEventConfirmationModal : templateUrls.deleteSingleEventConfirmationModal,
      controller: 'CalendarEventDeleteCtrl',
      resolve: { isRecurringEvent: isRecurring, event_id, event_datetime, creator: vm.event.data?.is_creator },
    }),
  })
  whenSent(() => vm.event.load())
  // Occurrences are identified by their time. Once that has changed, the
  // browser's Back leads to a missing one, so open the list instead.
  watch(() => vm.event.error, (error) => {
    // Other errors stay on this screen, and so does a 404 for a member who came from another
    // screen.
    if ((error as ApiError | undefined)?.status !== NOT_FOUND || Orvia.rootScope.fromState?.name !== CALENDAR_EVENT_DETAIL) return
    void leadBack(HEALTH_CALENDAR_EVENTS_LIST, {}, { replace: true })
  })
  return vm
}
export type CalendarEventDetailCtrl = ReturnType<typeof CalendarEventDetailCtrl>
