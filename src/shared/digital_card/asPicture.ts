/** Drawn as a picture, markup can't do anything but show. */
export const asPicture = (svg: string) => `data:image/svg+xml,${encodeURIComponent(svg)}`

/** What is written on it, for whoever hears it. */
export const textsOf = (svg: string) => [...new DOMParser().parseFromString(svg, 'text/html').querySelectorAll('text')]
  .map(({ textContent }) => textContent?.trim()).filter(Boolean).join(', ')
