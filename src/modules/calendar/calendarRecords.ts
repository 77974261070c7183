import type { Choice } from '@/shared/records/choice'

/** One event, or one occurrence of a repeating one. */
export interface CalendarEvent {
  id: number
  summary: string
  event_type: number
  event_type_name?: string
  event_icon?: string
  /** In the local time of the device that requested the event. */
  start_datetime: string
  end_datetime: string
  all_day?: boolean
  location?: string
  /** May hold markup. */
  notes?: string
  /** The text of the chosen status, not its id. */
  status?: string
  /** The text of the chosen option, not its id. */
  alert_time_frame?: string
  family_member?: string
  is_creator?: boolean
  editable?: boolean
  /** Id of a frequency choice; 0 when the event doesn't repeat. */
  frequency?: number
  interval?: number
  repeat_days?: number[]
  dtstart?: string
  dtend?: string | null
  occurrences_count?: number | null
  /** The repetition in words. */
  rule_text?: string
}

export type UpdateOption = 'all' | 'current' | 'following'

export interface CalendarEventBody {
  summary: string
  event_type: number
  start_date: string
  end_date: string
  /** Both times are absent from an event that takes all day. */
  start_time?: string
  end_time?: string
  all_day: boolean
  location?: string
  notes?: string
  status?: number
  alert_time_frame?: number
  is_recurring: boolean
  frequency: number
  interval?: number
  repeat_days?: number[]
  dtstart?: string
  /** When the series ends: 0 never, 1 after `occurrences_count` events, 2 on the day `dtend`. */
  ends?: number
  occurrences_count?: number
  dtend?: string
  device_timezone: string
  event_datetime?: string
  update_option?: UpdateOption
}

export interface CalendarEventChoices {
  category_choices: Choice[]
  alert_choices: Choice[]
  frequency_choices: Choice[]
  /** From Monday to Sunday. */
  weekday_choices: Choice[]
  status_choices: Choice[]
  default_status: number
  default_alert_time_frame: number
  forward_limit: string
  backward_limit: string
  /** Fields whose change can't be saved for all events, or for the current one alone. */
  update_option_fields_mapping?: { all_not_allowed_fields?: string[] | null, current_not_allowed_fields?: string[] | null } | null
}

/** By the category's id. */
export type EventTypes = Record<string, { id?: string, name: string, icon?: string }>

/** One occurrence in the list of a day. */
export interface CalendarListEvent {
  event_id: number
  is_recurring: boolean
  /** Identifies the occurrence, so it is sent back unchanged. */
  event_datetime: string
  event_type_id: number
  summary: string
  family_member?: string
  location?: string
  /** 1 attended, 2 did not attend, 3 planned. */
  status: number
  start_time: string
  end_time: string
}

interface Limits { forward_limit?: string, backward_limit?: string }
export interface CalendarMonths extends Limits { event_dates?: string[] | null }
export interface CalendarDays extends Limits { events?: Record<string, (CalendarListEvent | null)[] | null> | null }

export interface CalendarQuery {
  device_timezone: string
  from_datetime?: string
  to_datetime?: string
  event_type_id?: string[]
  family_members?: string[]
  /** Includes the member's own events. */
  user_selected?: boolean
}
export interface CalendarDaysQuery extends CalendarQuery {
  is_after?: boolean
  result_count?: number
  search_text?: string
}
