export type ListType = 'radio-tile' | 'checkbox' | 'normal'

/** Whole names of the events of a filter's dialog; what has none is not told. */
export interface ListEvents {
  apply?: string
  clear?: string
  /** `ticked` is the first one that is. */
  leave?(ticked?: string): string
  /** As typing begins in the search field, and as the field is left. */
  search?: string
  leaveSearch?: string
  tick?(name: string, isOn: boolean): string
  /** Of a list with a single choice. */
  choose?: string
}

/** What the dialog of a filter shows. */
export interface ListFilter<Item extends object> {
  list: readonly Item[]
  listType: ListType
  filterTitle: string
  /** The current choice; of check boxes, each item tells by `checked`. */
  input?: Item | null
  displayValue?: string
  searchBar?: boolean
  hideClearButton?: boolean
  /** Whether a name fits the typed text; without it, whether it has the text anywhere. */
  comparator?: (name: string, text: string) => boolean
  mixPanelParentEvent?: string
  /** In place of the usual ones, which are called after the title. */
  events?: ListEvents
}
