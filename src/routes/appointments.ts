/*
 * Maps the addresses for appointments, finding care, vaccines and the health calendar to a
 * template and, where one is named, a controller. The table holds data only: `index.ts` spreads it
 * into `areaRoutes` after `providers` and before `medications`, and that order decides which
 * pattern wins when two match an address. `OV_CONSTANTS` is read while this module loads, not when
 * a route opens, so the constants must be ready by then.
 */
import type { RouteState } from '@/core/routes'
import { OV_CONSTANTS } from '@/core/constants'

/**
 * `as const` keeps names and addresses as literal types for `AppRoutes`, while `satisfies` still
 * checks the entries. An annotation as `RouteState[]` would widen the names. Upcoming and past
 * appointments share template and controller, so `data.mode` is what tells them apart. An
 * appointment opens by integer id, as in /appointments/details/12/, or by `appointmentNumber`,
 * where an extra path segment keeps the patterns from competing. `page` in
 * `add_edit_calendar_event` accepts lowercase letters and hyphens and defaults to 'add';
 * /calendar/event/edit/ yields 'edit'. The `squeeze_page_*` entries show `construction` without a
 * controller.
 */
export const appointments = [
  {
    name: 'upcoming_appointments_list', url: '/appointments/upcoming/', template: 'appointmentList',
    controller: 'AppointmentsListCtrl', data: { mode: OV_CONSTANTS.APPOINTMENTS_MODE.UPCOMING },
    bottomTabKey: 'DOCTORS_TAB', kinfoldSection: 'scheduling',
  },
  {
    name: 'past_appointments_list', url: '/appointments/past/', template: 'appointmentList',
    controller: 'AppointmentsListCtrl', data: { mode: OV_CONSTANTS.APPOINTMENTS_MODE.PAST },
    bottomTabKey: 'DOCTORS_TAB', kinfoldSection: 'scheduling',
  },
  {
    name: 'appointment_details', url: '/appointments/details/{appointmentId:int}/?params',
    template: 'appointmentDetails', controller: 'AppointmentsDetailsCtrl', bottomTabKey: 'DOCTORS_TAB',
    kinfoldSection: 'scheduling', wordsNotFound: true,
  },
  {
    name: 'appointment_details_using_appointment_number',
    url: '/appointments/details/appointmentNumber/{appointmentNumber:string}/?params', template: 'appointmentDetails',
    controller: 'AppointmentsDetailsCtrl', bottomTabKey: 'DOCTORS_TAB', kinfoldSection: 'scheduling',
    wordsNotFound: true,
  },
  {
    name: 'rezirire_landing', url: '/find-care-landing/?params', template: 'reziRireLanding',
    controller: 'reziRireLandingCtrl', bottomTabKey: 'DOCTORS_TAB',
  },
  {
    name: 'find_care_now', url: '/find-care-now/?params', template: 'reziRireNow', controller: 'reziRireNowCtrl',
    bottomTabKey: 'DOCTORS_TAB', kinfoldSection: 'doctors',
  },
  {
    name: 'vaccine_doses', url: '/vaccine-doses/?params', template: 'covidVaccineDoses', controller: 'VaccineDosesCtrl',
    kinfoldSection: 'scheduling',
  },
  {
    name: 'vaccine_tracker', url: '/vaccine-tracker/?params', template: 'vaccineTracker',
    controller: 'VaccineTrackerCtrl', kinfoldSection: 'immunization',
  },
  {
    name: 'squeeze_page_intro', url: '/request-vaccine/?params', template: 'construction',
  },
  {
    name: 'squeeze_page_form', url: '/request-vaccine/form/?params', template: 'construction',
  },
  {
    name: 'squeeze_page_submission', url: '/request-vaccine/submission/?params', template: 'construction',
  },
  {
    name: 'squeeze_page_sorry', url: '/request-vaccine/sorry/?params', template: 'construction',
  },
  {
    name: 'health_calendar_months', url: '/calendar/?date&params&filters', template: 'healthCalendarMonths',
    controller: 'healthCalendarMonthsCtrl', kinfoldSection: 'healthCalendar',
  },
  {
    name: 'health_calendar_events_list', url: '/calendar/events/?date&searchText&params&filters',
    template: 'healthCalendarEventsList', controller: 'HealthCalendarEventsListCtrl',
    kinfoldSection: 'healthCalendar',
  },
  {
    name: 'add_edit_calendar_event', url: '/calendar/event/{page:[a-z-]+}/?recurring&event_id&event_datetime&params',
    template: 'addEditCalendarEvent', controller: 'CalendarEventAddEditCtrl', params: { page: 'add' },
    kinfoldSection: 'healthCalendar', permission: 'all', wordsNotFound: true,
  },
  {
    name: 'calendar_event_detail', url: '/event-detail/?recurring&event_id&event_datetime&params',
    template: 'calendarEventDetail', controller: 'CalendarEventDetailCtrl',
    kinfoldSection: 'healthCalendar', wordsNotFound: true,
  },
] as const satisfies readonly RouteState[]
