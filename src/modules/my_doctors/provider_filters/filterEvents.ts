import { isVelmont } from '@/core/edition'
import type { ListEvents } from '@/shared/filters/list/listFilter'

const OPENED: Record<string, string> = {
  availability: 'Clicked Availability Field', in_person_or_virtual: 'Clicked In Person or Virtual Field',
  insurances: 'Clicked Insurance Field', gender: 'Clicked Gender Field', languages: 'Clicked Languages Spoken',
  specialities: 'Clicked Specialty',
}
/** Analytics names of lists and of their items, where they differ from those on the screen. */
const LISTS: Record<string, [title: string, item: string]> = {
  in_person_or_virtual: ['Visit Type', 'Visit Type'], languages: ['Language Spoken', 'Language'], specialities: ['Specialty', 'Specialty'],
}

const GENDERS: Record<string, string> = { M: 'Male', F: 'Female' }

/** Analytics events of the filters. Names differ in the form of the platform's own search, and in Velmont's other forms. */
export function filterEvents({ isForCare, isOwnForm, isPanel, isUrgent }: Record<'isForCare' | 'isOwnForm' | 'isPanel' | 'isUrgent', boolean>) {
  const isRenamed = !isOwnForm && isVelmont()
  const prefix = !isOwnForm && !isForCare ? '' : 'Providers - Filter my results - '
  const start = isRenamed ? 'Filter my results - ' : prefix
  /** Name of an event. `renamed` is the one for Velmont, except in the platform's own form. An empty name is never sent. */
  const named = (event: string, renamed = '') => isRenamed ? renamed && start + renamed : prefix + event

  function left(key: string, choice?: string): string {
    if (key === 'in_person_or_virtual') return choice === 'Virtual' ? `${prefix}Clicked x on Virtual Filter` : ''
    return LISTS[key] && isOwnForm ? `${prefix}Clicked x on ${LISTS[key][1]} Filter` : ''
  }

  /** Only `LISTS` track choices and searches. In the platform's own form, other lists track nothing at all. */
  function ofList(key: string, shownTitle: string): ListEvents {
    if (isOwnForm && !LISTS[key]) return {}
    const [ownTitle, item] = LISTS[key] ?? [shownTitle]
    const title = isOwnForm ? ownTitle : shownTitle
    const events: ListEvents = {
      apply: named(`${title} - Clicked Apply`), clear: named(`${title} - Clicked Clear`),
      leave: (ticked) => isOwnForm ? left(key, ticked) : '',
    }
    const search = `${prefix}${ownTitle} - Searched for ${item}`
    return !item ? events : {
      ...events, ...isOwnForm ? { leaveSearch: search } : { search },
      tick(choice, isOn) {
        if (key === 'in_person_or_virtual') return `${prefix}Visit Type - Clicked ${choice}`
        return isOn ? named(`${title} - Selected ${!isOwnForm && key === 'specialities' ? 'Speciality' : item}`) : ''
      },
    }
  }

  return {
    prefix, left, ofList,
    opened: (key: string) => OPENED[key] ? start + OPENED[key] : '',
    openedPlace: isOwnForm ? `${prefix}Distance - Clicked Distance Field` : named('Clicked Distance', 'Clicked on Distance'),
    leftPlace: (isCleared: boolean) => isOwnForm ? `${prefix}Distance - Clicked ${isCleared ? 'Clear' : 'Apply'}` : '',
    /** Going back from one filter to all of them. */
    leftFilter: (title: string) => isOwnForm || isPanel ? []
      : [named(`${title} - Clicked Back`), isUrgent ? `${title} - Clicked on Back` : ''],
    openedSort: named('Clicked Sort By', 'Clicked on Sort by'),
    openedVisitFor: `${prefix}Clicked Who is this visit for?`,
    sorted: (title: string, choice: string) => isUrgent ? `${title} - Clicked on ${choice}` : '',
    /** Tracked whenever the list of genders closes. */
    leftGender(id?: number | string) {
      const choice = GENDERS[id ?? ''] ?? (isOwnForm ? 'Clear' : '')
      return choice && `${start}Gender - Clicked ${choice}`
    },
    ticked(name: string, isOn: boolean) {
      const isForNewPatients = name === 'Accepting New Patients'
      if (isRenamed) return isForNewPatients ? `Filters my results - Clicked on ${name}` : ''
      if (!isOwnForm) return `${prefix}${isOn ? 'Checked' : 'Unchecked'} ${name}`
      return isOn && isForNewPatients ? `${prefix}Checked ${name} Box` : ''
    },
    age: isRenamed ? 'Filters my results - Clicked on Patient age' : '',
    apply: named('Clicked Apply Filters', 'Clicked on Apply'),
    clear: named('Clicked Clear Filters', 'Clicked on Clear'),
    leave: isOwnForm ? undefined : named('Provider Filter - Clicked x', 'Clicked on X'),
  }
}
