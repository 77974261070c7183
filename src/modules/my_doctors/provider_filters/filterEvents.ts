import { isVelmont } from '@/core/edition'
import type { ListEvents } from '@/shared/filters/list/listFilter'

const OPENED: Record<string, string> = {
  availability: 'Clicked Availability Field', in_person_or_virtual: 'Clicked In Person or Virtual Field',
  insurances: 'Clicked Insurance Field', gender: 'Clicked Gender Field', languages: 'Clicked Languages Spoken',
  specialities: 'Clicked Specialty',
}
/** Lists that analytics call otherwise than members, and one of their choices. */
const LISTS: Record<string, [title: string, item: string]> = {
  in_person_or_virtual: ['Visit Type', 'Visit Type'], languages: ['Language Spoken', 'Language'], specialities: ['Specialty', 'Specialty'],
}

const GENDERS: Record<string, string> = { M: 'Male', F: 'Female' }

/** What analytics are told of the filters. Each search engine has its own names for it, and one edition has others for the second. */
export function filterEvents({ isForCare, isUrgent, usesService }: { isForCare: boolean, isUrgent: boolean, usesService: boolean }) {
  const isRenamed = usesService && isVelmont()
  const prefix = usesService && !isForCare ? '' : 'Providers - Filter my results - '
  const start = isRenamed ? 'Filter my results - ' : prefix
  /** An empty name is never sent. */
  const named = (event: string, renamed = '') => isRenamed ? renamed && start + renamed : prefix + event

  function left(key: string, choice?: string): string {
    if (key === 'in_person_or_virtual') return choice === 'Virtual' ? `${prefix}Clicked x on Virtual Filter` : ''
    return LISTS[key] && !usesService ? `${prefix}Clicked x on ${LISTS[key][1]} Filter` : ''
  }

  /** Other lists have the names of every such dialog. */
  function ofList(key: string, shownTitle: string, chosen?: string): ListEvents | undefined {
    if (key === 'gender' && !usesService) return { clear: `${prefix}Gender - Clicked Clear` }
    const leave = isRenamed && isUrgent ? `${shownTitle} - Clicked on Back` : undefined
    if (!LISTS[key]) return leave ? { leave } : undefined
    const [ownTitle, item] = LISTS[key]
    const title = usesService ? shownTitle : ownTitle
    return {
      apply: named(`${title} - Clicked Apply`), clear: named(`${title} - Clicked Clear`),
      leave: leave ?? (usesService ? named(`${title} - Clicked x`) : left(key, chosen)),
      search: `${prefix}${ownTitle} - Searched for ${item}`,
      tick: (choice) => key === 'in_person_or_virtual' ? `${prefix}Visit Type - Clicked ${choice}`
        : named(`${title} - Selected ${usesService && key === 'specialities' ? 'Speciality' : item}`),
    }
  }

  return {
    prefix, left, ofList,
    opened: (key: string) => OPENED[key] ? start + OPENED[key] : '',
    openedPlace: usesService ? named('Clicked Distance', 'Clicked on Distance') : `${prefix}Distance - Clicked Distance Field`,
    leftPlace: (isCleared: boolean) => usesService ? '' : `${prefix}Distance - Clicked ${isCleared ? 'Clear' : 'Apply'}`,
    openedSort: named('Clicked Sort By', 'Clicked on Sort by'),
    openedVisitFor: `${prefix}Clicked Who is this visit for?`,
    sorted: (title: string, choice: string) => isUrgent ? `${title} - Clicked on ${choice}` : '',
    gender: (id?: number | string) => GENDERS[id ?? ''] ? `${start}Gender - Clicked ${GENDERS[id!]}` : '',
    ticked(name: string, isOn: boolean) {
      const isForNewPatients = name === 'Accepting New Patients'
      if (isRenamed) return isForNewPatients ? `Filters my results - Clicked on ${name}` : ''
      if (usesService) return `${prefix}${isOn ? 'Checked' : 'Unchecked'} ${name}`
      return isOn && isForNewPatients ? `${prefix}Checked ${name} Box` : ''
    },
    age: isRenamed ? 'Filters my results - Clicked on Patient age' : '',
    apply: named('Clicked Apply Filters', 'Clicked on Apply'),
    clear: named('Clicked Clear Filters', 'Clicked on Clear'),
    leave: usesService ? named('Provider Filter - Clicked x', 'Clicked on X') : undefined,
  }
}
