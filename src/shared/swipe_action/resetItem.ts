/** For a list with rows that can be swiped out: brings a row back if it stays after all. */
export interface ResetItem {
  /** The last row that slid out. */
  currentItem?: HTMLElement
  /** Brings a row back: without `element`, the last one that slid out. */
  reset?: (element?: HTMLElement) => void
}

/** For each row of a list, the function that brings it back after it was swiped out. */
export const waysBack = new WeakMap<HTMLElement, () => void>()
