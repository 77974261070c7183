export type ListType = 'radio-tile' | 'checkbox' | 'normal'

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
}
