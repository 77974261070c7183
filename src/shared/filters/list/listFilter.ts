export type ListType = 'radio-tile' | 'checkbox' | 'normal'

/** Full names of the analytics events of a filter's dialog. Without a name nothing is reported. */
export interface ListEvents {
  apply?: string
  clear?: string
  /** `ticked` is the name of the first checked item. */
  leave?(ticked?: string): string
  /** `search` is reported when typing begins in the search field, `leaveSearch` when it is left. */
  search?: string
  leaveSearch?: string
  tick?(name: string, isOn: boolean): string
  /** For lists with a single choice. */
  choose?: string
}

export interface ListFilter<Item extends object> {
  list: readonly Item[]
  listType: ListType
  filterTitle: string
  /** The current choice. Check boxes use `checked` of each item instead. */
  input?: Item | null
  displayValue?: string
  searchBar?: boolean
  hideClearButton?: boolean
  /** Whether a name matches the typed text. By default it has to contain it. */
  comparator?: (name: string, text: string) => boolean
  mixPanelParentEvent?: string
  /** Replaces the default events, which are named after the title. */
  events?: ListEvents
}
