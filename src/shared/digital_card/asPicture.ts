const parsed = (markup: string) => new DOMParser().parseFromString(markup, 'text/html')

/** Drawn as a picture, markup can't do anything but show. What was written for a page may lack what a file of its own needs. */
export function asPicture(markup: string) {
  const drawing = parsed(markup).querySelector('svg')
  return `data:image/svg+xml,${encodeURIComponent(drawing ? new XMLSerializer().serializeToString(drawing) : markup)}`
}

/** What is written on it, for whoever hears it. */
export const textsOf = (markup: string) => [...parsed(markup).querySelectorAll('text')]
  .map(({ textContent }) => textContent?.trim()).filter(Boolean).join(', ')
