/** For a list with rows that can be swiped out: brings a row back if it stays after all. */
export interface ResetItem {
  /** The last row that slid out. */
  currentItem?: HTMLElement
  /** Without an element the last one comes back. */
  reset?: (element?: HTMLElement) => void
}

/** Functions that bring back a row. */
export const waysBack = new WeakMap<HTMLElement, () => void>()
