const parsed = (markup: string) => new DOMParser().parseFromString(markup, 'text/html')

/** Turns a card's markup into an image, in which scripts can't run. `XMLSerializer` adds the namespace that SVG files need. */
export function asPicture(markup: string) {
  const drawing = parsed(markup).querySelector('svg')
  return `data:image/svg+xml,${encodeURIComponent(drawing ? new XMLSerializer().serializeToString(drawing) : markup)}`
}

/** The texts on the card, for screen readers. */
export const textsOf = (markup: string) => [...parsed(markup).querySelectorAll('text')]
  .map(({ textContent }) => textContent?.trim()).filter(Boolean).join(', ')
