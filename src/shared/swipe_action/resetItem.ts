/** Belongs to a list whose rows slide out: it brings them back when they stay after all. */
export interface ResetItem {
  /** The last row that slid out. */
  currentItem?: HTMLElement
  /** Without an element the last one comes back. */
  reset?: (element?: HTMLElement) => void
}

/** How each row comes back. */
export const waysBack = new WeakMap<HTMLElement, () => void>()
