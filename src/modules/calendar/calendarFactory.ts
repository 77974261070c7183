import { Orvia } from '@/core/orvia'
import { toDay } from '@/core/texts/days'

/** A filter by ids, in which "all" stands for everybody. */
export interface IdFilter { eventTypeIds?: string[], familyMember?: string[], fromDatetime?: unknown, toDatetime?: unknown }
const ALL = 'all'

const calendarFactory = {
  selectAllMember(filter: IdFilter, members: string[]) {
    const chosen = filter.familyMember ?? []
    if (!chosen.length || chosen.includes(ALL)) filter.familyMember = [ALL, ...members]
    else if (chosen.length === members.length) chosen.push(ALL)
  },
  generateSelectedMembers: ({ familyMember = [] }: IdFilter, members: string[]): string[] =>
    members.filter((member) => familyMember.includes(member)),
  generateSelectedEventType: ({ eventTypeIds = [] }: IdFilter, eventTypes: Record<string, { name: string }>): Record<string, string> =>
    Object.fromEntries(Object.entries(eventTypes).filter(([id]) => eventTypeIds.includes(id)).map(([id, { name }]) => [id, name])),
  /** Turns the timeframe into dates, and returns the chosen members. */
  populateFilterData(filter: IdFilter, members: string[]): string[] {
    for (const name of ['fromDatetime', 'toDatetime'] as const) if (filter[name]) filter[name] = toDay(filter[name] as string)
    return calendarFactory.generateSelectedMembers(filter, members)
  },
}

declare module '@/core/orvia' {
  interface Services { calendarFactory: typeof calendarFactory }
}
Orvia.service('calendarFactory', () => calendarFactory)
