import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type {
  CalendarDays, CalendarDaysQuery, CalendarEvent, CalendarEventBody, CalendarEventChoices, CalendarMonths, CalendarQuery,
  EventTypes, UpdateOption,
} from './calendarRecords'

const { APIUrls: { endpoints }, SERVICE_CACHE_TIME } = OV_CONSTANTS
const { recurring_event: recurring, single_event: single } = endpoints
const CHOICES = ['alert_choices', 'category_choices', 'frequency_choices', 'status_choices', 'weekday_choices'] as const

interface Occurrence { event_datetime: string, device_timezone: string }

/** The member's own diary of health events. */
export class CalendarService {
  constructor(private services: Services) {}
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** Callers show failures themselves. */
  #part = (path: string) => this.#one(path).inBackground()

  getSingleEvent = (id: number | string, query: { device_timezone: string }) => this.#one(single.base, id).get<CalendarEvent>(query)
  getRecurringEvent = (id: number | string, query: Occurrence) => this.#one(recurring.base, id).get<CalendarEvent>(query)
  getEventDetailsChoices = async () => {
    const choices = await this.#one(endpoints.event_details_choices).get<CalendarEventChoices>()
    for (const name of CHOICES) choices[name] = recordsOf(choices[name])
    return choices
  }

  createEvent = (body: CalendarEventBody) => this.#one(endpoints.create_event).post<CalendarEvent>(body)
  updateSingleEvent = (id: number | string, body: CalendarEventBody) =>
    this.#one(single.base, id, single.update).put<CalendarEvent>(body)
  updateRecurringEvent = (id: number | string, body: CalendarEventBody) =>
    this.#one(recurring.base, id, recurring.update).put<CalendarEvent>(body)
  updateSingleEventStatus = (id: number | string, body: { status: number }) =>
    this.#one(single.base, id, single.update_status).put<{ status: number }>(body)
  updateRecurringEventStatus = (id: number | string, body: Occurrence & { status: number }) =>
    this.#one(recurring.base, id, recurring.update_status).put<{ status: number }>(body)
  deleteSingleEvent = (id: number | string) => this.#one(single.base, id).remove()
  deleteRecurringEvent = (id: number | string, body: Occurrence & { option: UpdateOption }) =>
    this.#one(recurring.base, id).withHeaders({ 'Content-Type': 'application/json' }).remove({}, body)

  getCalendarEventListMonths = async (query: CalendarQuery) =>
    await this.#part(endpoints.calendar_events_list_months).get<CalendarMonths | null>(query) ?? {}
  getEventList = async (query: CalendarDaysQuery) => await this.#part(endpoints.event_list).get<CalendarDays | null>(query) ?? {}
  eventTypes: EventTypes | null = null
  getEventTypes = async () => this.eventTypes = await this.services.cacheService.cacheApiCall<EventTypes | null>(
    endpoints.calendar_event_types, endpoints.calendar_event_types, SERVICE_CACHE_TIME.INFINITE, true) ?? {}
  getUnregisteredFamilyMembers = async () => recordsOf(await this.#part(endpoints.unregistered_family_members).get<string[] | null>())

  // Time zone and calendar sync, for views from outside packages
  getCalendarTimezones = () => this.#one(endpoints.calendar_timezone).get()
  updateCalendarTimezone = (body: object) => this.#one(endpoints.calendar_timezone).put(body)
  getDeviceCalendarSync = () => this.#one(endpoints.sync_calendar).get()
  updateDeviceCalendarSync = () => this.#one(endpoints.sync_calendar).put()

  getExternalCalendarUrl = (query: { start: string, title: string, description: string, service: string }) =>
    this.#part(endpoints.get_external_calendar_url).get<{ url: string }>(query)
}

declare module '@/core/orvia' {
  interface Services { calendarService: CalendarService }
}
Orvia.service('calendarService', (services) => new CalendarService(services))
