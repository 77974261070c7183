/** For a list with rows that can be swiped out: brings a row back if it stays after all. */
export interface ResetItem {
  /** The last row that slid out. */
  currentItem?: HTMLElement
  /** Brings a row back: without `element`, the last one that slid out. */
  reset?: (element?: HTMLElement) => void
}

/** Functions that bring back a row. */
export const waysBack = new WeakMap<HTMLElement, () => void>()
