import { computed, reactive } from 'vue'
import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { endOfDay, toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { decodeParams, encodeParams } from '@/core/wayBack'
import { addIndexWithEvent } from '@/shared/commonUtils/text/addIndexWithEvent'
import { addIndexWithFamilyMember } from '@/shared/commonUtils/text/addIndexWithFamilyMember'
import { getFilterCount } from '@/shared/commonUtils/text/getFilterCount'
import type { CalendarQuery } from './calendarRecords'

export interface Person { id: number, display_text: string }
export interface EventCategory { id: string, name: string, icon?: string }
/** Encoded in the address of the day list and the month list. */
export interface CalendarFilter {
  eventTypeIds?: EventCategory[]
  familyMember?: Person[]
  fromDatetime?: MomentInput
  toDatetime?: MomentInput
}

const { ISO_DATETIME_FORMAT } = OV_CONSTANTS

/** The device's time zone, in which events show. */
export const deviceTimezone = () => moment.tz.guess()
export const instant = (time: moment.Moment) => time.format(ISO_DATETIME_FORMAT)

export function calendarFilter(encoded: unknown, onChange: () => void) {
  const { calendarService, profileService } = Orvia.services
  const filter = decodeParams(encoded) as CalendarFilter
  const vm = reactive({
    filter,
    /** The filter in use. A timeframe that ends before it begins doesn't apply yet. */
    applied: filter,
    choices: loading(async () => {
      const [types, family, profile] = await Promise.all([
        calendarService.getEventTypes(), calendarService.getUnregisteredFamilyMembers(), profileService.getProfile()])
      const relatives = addIndexWithFamilyMember(family)
      // A relative's id is their index in the list. If the member's own id is among these, use -1.
      const id = profile.id === undefined || profile.id in relatives ? -1 : profile.id
      const self = { id, display_text: ownName(profile) }
      return { categories: recordsOf(Object.values(addIndexWithEvent(types))), people: [...relatives, self], relatives, self }
    }),
    count: computed((): number => getFilterCount(vm.applied)),
    isInOrder: computed((): boolean => {
      const { fromDatetime, toDatetime } = vm.filter
      return !fromDatetime || !toDatetime || !moment(fromDatetime).isAfter(toDatetime, 'day')
    }),
    change(change: CalendarFilter) {
      vm.filter = { ...vm.filter, ...change }
      if (vm.isInOrder) apply()
    },
    reset() {
      vm.filter = {}
      apply()
    },
    encoded: () => encodeParams(vm.applied),
    from: () => toDay(vm.applied.fromDatetime)?.startOf('day'),
    to: () => endOfDay(vm.applied.toDatetime),
    async query(): Promise<CalendarQuery> {
      const { eventTypeIds = [], familyMember = [] } = vm.applied
      // Only a filter by people needs the choices: they show who is a relative and who is the member.
      if (familyMember.length && !vm.choices.data) {
        await vm.choices.load()
        if (vm.choices.error) throw vm.choices.error
      }
      const { relatives = [], self } = vm.choices.data ?? {}
      // Check the id, too, as a relative may have the member's name.
      const others = familyMember.filter(({ display_text, id }) =>
        display_text !== self?.display_text || relatives[id]?.display_text === display_text)
      return {
        device_timezone: deviceTimezone(),
        event_type_id: eventTypeIds.map(({ id }) => id), family_members: others.map(({ display_text }) => display_text),
        ...others.length < familyMember.length && { user_selected: true },
      }
    },
  })

  function apply() {
    vm.applied = vm.filter
    onChange()
  }
  return vm
}
export type CalendarFilters = ReturnType<typeof calendarFilter>

const ownName = ({ user }: MemberProfile) =>
  user?.full_name || [user?.first_name, user?.last_name].filter(Boolean).join(' ')
