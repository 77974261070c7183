import { THEME_CONSTANTS } from '@/core/edition'

const BOUNCE = 'linear(0, .063 9%, .25 18%, .563 27%, 1 36%, .813 45%, .75 55%, .813 64%, 1 73%, .938 82%, 1 91%, 1)'

/** Draws a bar in the element that runs up to its share of `max`. */
export function showProgressbar(elementId: string, colorKey: number, value: number, max: number) {
  const share = `${Math.min(value / max || 0, 1) * 100}%`
  const bar = document.createElement('i')
  bar.className = 'bar'
  bar.style.setProperty('--value', share)
  bar.style.setProperty('--action', THEME_CONSTANTS.THEME_PROGRESS_BAR_COLORS[colorKey] ?? null)
  document.getElementById(elementId)?.replaceChildren(bar)
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return
  bar.animate({ backgroundSize: ['0%', share] }, { duration: 2000, easing: BOUNCE })
}
