import type { ObjectDirective } from 'vue'

const LAID_OUT = 1_500
const byId = (id: string) => document.getElementById(id)
const topOf = (element: HTMLElement) => element.getBoundingClientRect().top + window.scrollY
const setHeight = (element: HTMLElement | null, height: number) => { if (element) element.style.height = `${height}px` }

function place(siblingCount: number) {
  const middle = byId('middle-connector')
  const lastSibling = byId(`sibling-${siblingCount - 1}`)
  if (middle && lastSibling) setHeight(middle, lastSibling.offsetTop - middle.offsetTop + 100)

  const father = byId('father')
  const grandparents = byId('paternal-grandparents')
  if (!father || !grandparents) return
  const height = topOf(grandparents) - topOf(father)
  setHeight(byId('connector-grandparent-left'), height)
  setHeight(byId('connector-grandparent-right'), height)
}

const timers = new WeakMap<HTMLElement, number>()

/** `v-place-connectors="siblingCount"` draws the lines of the family tree once the tree stands. */
export const vPlaceConnectors: ObjectDirective<HTMLElement, number> = {
  mounted: (element, { value }) => { timers.set(element, window.setTimeout(place, LAID_OUT, value)) },
  unmounted: (element) => clearTimeout(timers.get(element)),
}
