/** What the style sheet says, for the canvas. */
export function tokens() {
  const style = getComputedStyle(document.documentElement)
  const rem = parseFloat(style.fontSize)
  const { fontFamily } = getComputedStyle(document.body)
  const color = (name: string) => style.getPropertyValue(name).trim()
  const font = { family: fontFamily, size: rem * .9375, lineHeight: 1.45 }
  return {
    font, line: color('--line'), ink: color('--ink'), soft: color('--ink-soft'), page: color('--page'),
    balloon: {
      backgroundColor: color('--ink'), titleColor: color('--on-brand'), bodyColor: color('--on-brand'),
      titleFont: { ...font, weight: 'normal' as const }, bodyFont: { ...font, weight: 'bold' as const },
      titleMarginBottom: 0, padding: { x: 12, y: 6 }, cornerRadius: 8, caretPadding: 12, displayColors: false,
    },
  }
}
