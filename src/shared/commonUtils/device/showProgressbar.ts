/*
 * Draws a progress bar into the element in place of its former content, or does nothing visible
 * without that element.
 */
import { THEME_CONSTANTS } from '@/core/edition'

export function showProgressbar(elementId: string, colorKey: number, value: number, max: number) {
  const bar = document.createElement('i')
  bar.className = 'bar bar--fills'
  // 3 of 4 gives 75%, anything above max stops at 100%, and 0 of 0 is NaN, which becomes 0%.
  bar.style.setProperty('--value', `${Math.min(value / max || 0, 1) * 100}%`)
  bar.style.setProperty('--action', THEME_CONSTANTS.THEME_PROGRESS_BAR_COLORS[colorKey] ?? null)
  document.getElementById(elementId)?.replaceChildren(bar)
}
