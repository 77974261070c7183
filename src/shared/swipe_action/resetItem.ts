/** Lets a list bring back rows that were swiped out but stay after all. */
export interface ResetItem {
  /** The last row that slid out. */
  currentItem?: HTMLElement
  /** Without `element`, brings back the last row that slid out. */
  reset?: (element?: HTMLElement) => void
}

/** For each row of a list, the function that brings it back after it was swiped out. */
export const waysBack = new WeakMap<HTMLElement, () => void>()
