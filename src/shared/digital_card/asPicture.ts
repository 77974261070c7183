/** Drawn as a picture, markup can't do anything but show. */
export const asPicture = (svg: string) => `data:image/svg+xml,${encodeURIComponent(svg)}`
