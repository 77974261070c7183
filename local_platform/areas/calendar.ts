/*
 * Keeps each member's calendar as a list of single events and series, and works out the
 * occurrences anew for every request. Nothing is stored per occurrence except its changes, held in
 * the series under the original day. Lists go from `occurrences` through the filters in `wanted`
 * to `months` or `days`; requests for one event go through `occurrence` and `shown`. Changes edit
 * the kept series in place, and "following" changes end one series and start another. Days and
 * instants are compared as strings, which works because their format puts the year first.
 */
import moment from 'moment-timezone'
import type {
  CalendarDays, CalendarEvent, CalendarEventBody, CalendarEventChoices, CalendarListEvent, CalendarMonths, EventTypes, UpdateOption,
} from '@/modules/calendar/calendarRecords'
import { OV_CONSTANTS } from '@/core/constants'
import { asListed } from '@/core/texts/contains'
import { choices as numbered } from '../choices'
import { dependentsOf } from '../dependents'
import { cabinetOf } from '../medicineSamples'
import type { SampleMember } from '../members'
import { Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'
import { day, practices } from '../world'

const { settings: { BAD_REQUEST, NOT_FOUND } } = OV_CONSTANTS
const DAY = 'YYYY-MM-DD'
const INSTANT = 'YYYY-MM-DDTHH:mm:ss'
/**
 * Indexed by `frequency`, so the order must match `frequency_choices`; 0 means that the event does
 * not repeat. `ruleOf` takes off the final "s" for the singular.
 */
const UNITS = ['', 'days', 'weeks', 'months', 'years'] as const
/**
 * The place of 'Planned' in `statuses`, counted from 1. Both must change together.
 */
const PLANNED = 3
/**
 * A function and not a constant, so that the limits move along with today's date.
 */
const limits = () => ({ forward_limit: day(730), backward_limit: day(-365) })

const categories = numbered('Appointment', 'Exercise', 'Medication', 'Class', 'Other')
const { images } = OV_CONSTANTS
/**
 * Matched to `categories` by position, so a new category needs its icon at the same place.
 */
const icons = [images.calendar, images.thumbsUp, images.bell, images.calendar_img, images.vaccine_img]
const types: EventTypes = Object.fromEntries(categories.map(({ display_text: name, id }, at) => [id, { name, icon: icons[at] }]))
const statuses = numbered('Attended', 'Did not Attend', 'Planned')
const alerts = numbered('None', '15 minutes before', '1 hour before', '1 day before')
/**
 * Starts with Monday because `occurrences` compares `repeat_days` with `isoWeekday()`, where
 * Monday is 1 and Sunday 7.
 */
const weekdays = numbered('Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday')
const choices = (): CalendarEventChoices => ({
  category_choices: categories, alert_choices: alerts, status_choices: statuses, weekday_choices: weekdays,
  frequency_choices: ['Does not repeat', 'Daily', 'Weekly', 'Monthly', 'Yearly'].map((display_text, id) => ({ id, display_text })),
  default_status: PLANNED, default_alert_time_frame: 1, ...limits(),
  update_option_fields_mapping: {
    all_not_allowed_fields: ['start_date', 'end_date'], current_not_allowed_fields: ['frequency', 'interval', 'repeat_days', 'ends'],
  },
})

interface Kept extends Omit<CalendarEventBody, 'device_timezone'> {
  id: number
  family_member?: string
  is_creator: boolean
  editable: boolean
  /** Changes of single occurrences, by their day in the series; `false` for a removed one. */
  changes: Record<string, Partial<CalendarEventBody> | false>
}
/**
 * The end is one hour after the start: 07:30 gives 07:30:00 to 08:30:00. The date in the
 * calculation has no meaning. `more` comes last, so an all-day event can clear both times with
 * `undefined`.
 */
const event = (id: number, summary: string, start_date: string, start_time: string, more: Partial<Kept> = {}): Kept => ({
  id, summary, event_type: 1, start_date, end_date: start_date, start_time: `${start_time}:00`, changes: {}, all_day: false,
  end_time: `${moment(`2020-01-01T${start_time}`).add(1, 'hour').format('HH:mm')}:00`, status: PLANNED, alert_time_frame: 2,
  is_recurring: false, frequency: 0, ends: 0, is_creator: true, editable: true, ...more,
})
/**
 * `from` should be the same day as the event's start. The occurrences are counted from
 * `start_date`, not from `dtstart`.
 */
const repeating = (frequency: number, from: number): Partial<Kept> => ({ is_recurring: true, frequency, interval: 1, dtstart: day(from) })
/** Events that all but new members have. */
const ownPlans = () => [
  event(1, 'Morning Walk', day(-60), '07:30', {
    ...repeating(2, -60), event_type: 2, location: 'Linden Park', repeat_days: [1, 3, 6],
  }),
  event(3, 'Blood Drive', day(0), '00:00', { all_day: true, event_type: 5, location: 'Central Library', start_time: undefined, end_time: undefined }),
]
const atProviders = () => [
  event(2, 'Annual Physical', day(1), '09:00', { location: practices.harborview.name }),
  event(4, 'Class on Living with High Blood Pressure', day(4), '17:30', {
    event_type: 4, location: `${practices.harborview.name}, Room 4`, is_creator: false, editable: false, notes: 'Bring your <b>readings</b>.',
  }),
]
/**
 * The ids are fixed, so an event keeps its id whichever others a member has. The refill series
 * began 400 days ago, before the backward limit, so its earliest occurrences are cut off in
 * `wanted`.
 */
const samples = (member: SampleMember): Kept[] => [
  ...member.journey === 'new' ? [] : ownPlans(), ...member.providers === 'none' ? [] : atProviders(),
  ...dependentsOf(member).slice(0, 1).map(({ full_name }) =>
    event(5, 'Teeth Cleaning', day(11), '15:30', { location: practices.dental.name, family_member: full_name })),
  ...cabinetOf(member).medicines.slice(0, 1).map(({ pharmaceutical: { name } }) =>
    event(6, `Refill ${name}`, day(-400), '10:00', { ...repeating(3, -400), event_type: 3 })),
]

/**
 * Nine medicines at three times of day: index 10 is Medicine 2 at 14:01. Each series runs daily
 * from day -30 to day 60, which is 91 occurrences, or 2457 in all.
 */
const many = () => Array.from({ length: 27 }, (_, index) =>
  event(index + 1, `Medicine ${index % 9 + 1}`, day(-30), `${String(8 + Math.floor(index / 9) * 6).padStart(2, '0')}:0${index % 9}`, {
    ...repeating(1, -30), dtend: day(60), event_type: 3,
  }))

const eventsOf = ({ member, platform }: Asked) => platform.own(member, 'calendar', () => member.hasHundreds ? many() : samples(member))
const found = (asked: Asked) => {
  const one = eventsOf(asked).find(({ id }) => String(id) === asked.ids[0])
  if (!one) throw new Refusal(NOT_FOUND)
  return one
}

/** `name` is the current start, by which the app requests the occurrence; `inSeries` is the original day. */
interface Occurrence { kept: Kept, inSeries: string, name: string, body: Kept }
function occurrences(kept: Kept): Occurrence[] {
  const { dtend, frequency, interval = 1, occurrences_count = Infinity, repeat_days = [], start_date } = kept
  const single = !kept.is_recurring || !frequency
  // The series ends at its own end or at the forward limit, whichever comes first; both days are
  // included. `filter(Boolean)` drops a missing `dtend`, which would otherwise be sorted with the
  // rest.
  const last = single ? start_date : [dtend, limits().forward_limit].filter(Boolean).sort()[0]!
  const span = moment(kept.end_date).diff(start_date, 'days')
  const all: Occurrence[] = []
  const isWeekly = frequency === 2 && repeat_days.length > 0
  // `count` also grows for removed occurrences, so removing one of ten leaves nine and does not
  // add another at the end. `step` grows on skipped days too.
  for (let step = 0, count = 0; count < occurrences_count; step++) {
    // A weekly series with chosen weekdays is walked day by day, others by whole intervals. Each
    // date is reckoned from the start and not from the date before, so a monthly series from
    // January 31 has a short February date but returns to March 31.
    const date = moment(start_date).add(step * (isWeekly || single ? 1 : interval), isWeekly || single ? 'days' : UNITS[frequency] as 'days')
    const text = date.format(DAY)
    if (text > last || all.length > 800) break
    // Weeks are counted from the Monday of the first week. With an interval of 2 and a start on
    // Wednesday, the rest of that week counts, the next week is left out, and the one after counts
    // again.
    const isOff = isWeekly && (!repeat_days.includes(date.isoWeekday()) || date.diff(moment(start_date).startOf('isoWeek'), 'weeks') % interval)
    if (isOff) continue
    count++
    const change = kept.changes[text]
    if (change !== false) {
      // `change` comes last, so it can move the occurrence to another day, while `inSeries` keeps
      // the original one. `date.add` alters `date` itself, which is fine only because `text` was
      // taken before.
      const body = { ...kept, start_date: text, end_date: date.add(span, 'days').format(DAY), ...change }
      all.push({ kept, inSeries: text, name: `${body.start_date}T${body.start_time ?? '00:00:00'}`, body })
    }
  }
  return all
}

const text = (list: { id: number, display_text: string }[], wanted?: number) => list.find(({ id }) => id === wanted)?.display_text
/**
 * An interval of 2 with Monday and Friday gives "every 2 weeks on Monday, Friday"; an interval of
 * 1 gives "every week".
 */
function ruleOf({ dtend, frequency, interval = 1, is_recurring, repeat_days = [] }: Kept) {
  if (!is_recurring || !frequency) return undefined
  const days = frequency === 2 && repeat_days.length ? ` on ${repeat_days.map((id) => text(weekdays, id)).join(', ')}` : ''
  const unit = UNITS[frequency]!
  return `every ${interval > 1 ? `${interval} ${unit}` : unit.slice(0, -1)}${days}${dtend ? ` until ${moment(dtend).format('MMMM D, YYYY')}` : ''}`
}
function shown({ body }: Occurrence): CalendarEvent {
  // An event without times fills its day, from 00:00:00 to 23:59:59. `changes` is taken out so
  // that it does not reach the answer.
  const { alert_time_frame, changes: _, end_date, end_time = '23:59:59', start_date, start_time = '00:00:00', status, ...rest } = body
  return {
    ...rest, start_datetime: `${start_date}T${start_time}`, end_datetime: `${end_date}T${end_time}`, status: text(statuses, status),
    alert_time_frame: text(alerts, alert_time_frame), event_type_name: types[body.event_type]?.name, event_icon: types[body.event_type]?.icon,
    interval: body.is_recurring ? body.interval : undefined, rule_text: ruleOf(body),
  }
}
function occurrence(asked: Asked): Occurrence {
  const all = occurrences(found(asked))
  // The app sends the start in the query or in the body. Without it, the first remaining
  // occurrence is meant; if none remains, the request is refused as not found.
  const name = asked.query.event_datetime ?? asked.body?.event_datetime
  const one = name ? all.find((each) => each.name === name) : all[0]
  if (!one) throw new Refusal(NOT_FOUND)
  return one
}

function changeOccurrence(asked: Asked, change: Partial<CalendarEventBody> | false) {
  const { inSeries, kept } = occurrence(asked)
  // `false` is stored as it is and hides the occurrence. Other changes are merged with earlier
  // ones, so setting a status keeps an earlier move.
  kept.changes[inSeries] = change && { ...kept.changes[inSeries] || {}, ...change }
  // Looks by the original day, since the change may have given the occurrence a new `name`. After
  // a removal the result is `undefined`.
  return occurrences(kept).find((one) => one.inSeries === inSeries)
}

// Lists

function wanted(asked: Asked) {
  const { every, query: { search_text = '', user_selected } } = asked
  const [chosenTypes, members] = [every('event_type_id'), every('family_members').map(asListed)]
  // With no person chosen, all events pass. Otherwise an event of a family member needs that name
  // among `members`, and one without a family member needs `user_selected`.
  return eventsOf(asked).flatMap(occurrences).filter(({ body: { event_type, family_member, summary }, name }) =>
    name >= limits().backward_limit && (!chosenTypes.length || chosenTypes.includes(String(event_type)))
    && ((!members.length && !user_selected) || (family_member ? members.includes(asListed(family_member)) : !!user_selected))
    && summary.toLowerCase().includes(search_text.toLowerCase()))
    .sort((a, b) => a.name.localeCompare(b.name))
}
function months(asked: Asked): CalendarMonths {
  // The defaults are strings that sort before and after any date of this format, so a missing
  // limit excludes nothing.
  const { from_datetime = '', to_datetime = '9' } = asked.query
  const names = wanted(asked).map(({ name }) => name).filter((name) => name >= from_datetime && name <= to_datetime)
  return { event_dates: [...new Set(names.map((name) => name.slice(0, DAY.length)))], ...limits() }
}
function days(asked: Asked): CalendarDays {
  const { from_datetime = '', is_after, result_count = '25', to_datetime } = asked.query
  const dayOf = (instant: string) => instant.slice(0, DAY.length)
  const isAfter = is_after === 'true'
  // Going forward, the start counts to the second; going back, the whole day of `from_datetime` is
  // included. Backward results are then reversed, so the nearest come first either way.
  const all = wanted(asked).filter(({ name }) => isAfter
    ? name >= from_datetime && (!to_datetime || name <= to_datetime)
    : dayOf(name) <= dayOf(from_datetime) && (!to_datetime || name >= to_datetime))
  const inOrder = isAfter ? all : all.reverse()
  // The answer has whole days, even beyond `result_count`. Only for members with hundreds of events may it end in the middle of a day.
  const nearest = asked.member.hasHundreds ? inOrder.slice(0, Number(result_count)) : inOrder
  // The day of the last event that `result_count` asks for. If 25 are wanted and the 25th is on
  // May 3, the loop still adds the other events of May 3 and stops at the next day. With fewer
  // events there is no such day, and all are returned.
  const lastDay = nearest[Number(result_count) - 1]?.name.slice(0, DAY.length)
  const events: Record<string, CalendarListEvent[]> = {}
  for (const { body, kept, name } of nearest) {
    const date = dayOf(name)
    if (lastDay && (isAfter ? date > lastDay : date < lastDay)) break
    const { end_time = '23:59:59', event_type: event_type_id, family_member, location, start_time = '00:00:00', status = PLANNED, summary } = body;
    (events[date] ??= []).push({
      event_id: kept.id, is_recurring: kept.is_recurring, event_datetime: name, event_type_id, summary, family_member, location, status,
      start_time, end_time,
    })
  }
  return { events, ...limits() }
}

// Changes

function create(asked: Asked, changes: Partial<CalendarEventBody> = {}) {
  // `changes` wins over what the app sent; `update` uses this to lower the count of a split
  // series.
  const sent = { ...asked.body as unknown as CalendarEventBody, ...changes }
  const { device_timezone: _zone, event_datetime: _name, update_option: _option, ...body } = sent
  // A title that brings about the error answer for a field on purpose, before anything is stored.
  if (body.summary === 'Refused') throw new Refusal(BAD_REQUEST, { data: { summary: ['This title is taken.'] } })
  const kept: Kept = { ...body, id: asked.platform.newId(), is_creator: true, editable: true, changes: {} }
  eventsOf(asked).push(kept)
  return shown(occurrences(kept)[0]!)
}
/** Ends the series before this occurrence, and returns how many came before. */
function endBefore(asked: Asked) {
  // The occurrence has to be found before `dtend` moves, since afterwards it is no longer part of
  // the series. Counting without `changes` includes removed occurrences, in line with how
  // `occurrences` counts them.
  const { inSeries, kept } = occurrence(asked)
  Object.assign(kept, { dtend: moment(inSeries).subtract(1, 'day').format(DAY), ends: 2 })
  return occurrences({ ...kept, changes: {} }).length
}
function update(asked: Asked) {
  const { device_timezone: _, event_datetime, update_option, ...sent } = asked.body as unknown as CalendarEventBody
  // The app leaves out what an event no longer has, so these fields are cleared.
  const body = { start_time: undefined, end_time: undefined, occurrences_count: undefined, dtend: undefined, ...sent }
  const kept = found(asked)
  // In an event that somebody else created, the member can change only the chosen occurrence,
  // whatever option was sent.
  if (update_option === 'current' || (event_datetime && !kept.is_creator)) {
    return shown(changeOccurrence(asked, body)!)
  }
  if (update_option === 'following') {
    // An unchanged count still means the whole old series, so the part already past is taken off:
    // ten in all, split at the third, leaves 10 - 2 = 8. A count that the member edited is used as
    // it is.
    const isSameCount = body.occurrences_count === kept.occurrences_count
    const count = endBefore(asked)
    return create(asked, isSameCount && body.occurrences_count ? { occurrences_count: body.occurrences_count - count } : {})
  }
  const { end_date, start_date, ...rest } = body
  // When a whole series is changed, the dates sent do not move its start; only an update without
  // an option sets them. Changes of single occurrences stay and still win over the new values.
  Object.assign(kept, rest, !update_option && { end_date, start_date })
  const all = occurrences(kept)
  return shown(all.find(({ name }) => name.startsWith(start_date)) ?? all[0]!)
}
function changeStatus(asked: Asked) {
  const kept = found(asked)
  const { event_datetime, status } = asked.body as { event_datetime?: string, status: number }
  // Without an instant the status goes to the whole event. Occurrences with a status of their own
  // keep it.
  if (event_datetime) changeOccurrence(asked, { status })
  else kept.status = status
  return { status }
}
function remove(asked: Asked) {
  const kept = found(asked)
  const { option } = asked.body as { option?: UpdateOption }
  // The single and the following options keep the event in the list; otherwise it is taken out of
  // the kept array itself, so it is gone for later requests.
  if (option === 'current') changeOccurrence(asked, false)
  else if (option === 'following') endBefore(asked)
  else eventsOf(asked).splice(eventsOf(asked).indexOf(kept), 1)
  return {}
}

/**
 * Single and recurring events share their functions, since `occurrences` treats a single event as
 * a series of one.
 */
export const calendar: Handlers = {
  'calendar_event_types': { GET: () => types },
  'unregistered_family_members': { GET: (asked) => eventsOf(asked).flatMap(({ family_member }) => family_member ?? []) },
  'event_details_choices': { GET: choices },
  'calendar_events_list_months': { GET: months },
  'event_list': { GET: days },
  'create_event': { POST: create },
  'single_event.base': { GET: (asked) => shown(occurrence(asked)), DELETE: remove },
  'recurring_event.base': { GET: (asked) => shown(occurrence(asked)), DELETE: remove },
  'single_event.update': { PUT: update },
  'recurring_event.update': { PUT: update },
  'single_event.update_status': { PUT: changeStatus },
  'recurring_event.update_status': { PUT: changeStatus },
  'get_external_calendar_url': {
    GET: ({ query: { service, start, title } }) => ({
      url: `https://calendar.example/${service}?${new URLSearchParams({ start: moment.utc(start).format(INSTANT), title: title! })}`,
    }),
  },
}
