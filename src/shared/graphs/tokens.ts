/** Colours and font of the style sheet, for graphs on a canvas. Forced colors don't apply there. */
export function tokens() {
  // `.main-container` sets the area's colour, so read it there.
  const page = document.querySelector('.main-container') ?? document.body
  const probe = page.appendChild(document.createElement('i'))
  const style = getComputedStyle(probe)
  const color = (name: string) => {
    probe.style.cssText = `forced-color-adjust: none; color: var(${name})`
    return style.color
  }
  const rem = parseFloat(getComputedStyle(document.documentElement).fontSize)
  const font = { family: style.fontFamily, size: rem * .9375, lineHeight: 1.45 }
  try {
    return {
      font, line: color('--line'), ink: color('--ink'), soft: color('--ink-soft'), page: color('--page'),
      good: color('--good'), goodSoft: color('--good-soft'), bad: color('--bad'),
      action: color('--action'), area: color('--area'),
      balloon: {
        backgroundColor: color('--ink'), titleColor: color('--page'), bodyColor: color('--page'),
        titleFont: { ...font, weight: 'normal' as const }, bodyFont: { ...font, weight: 'bold' as const },
        titleMarginBottom: 0, padding: { x: 12, y: 6 }, cornerRadius: 8, caretPadding: 12, displayColors: false,
      },
    }
  } finally {
    probe.remove()
  }
}
export type Tokens = ReturnType<typeof tokens>
