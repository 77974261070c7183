/** The portal reads the values as they stand; only signs that no cookie may hold are encoded. */
export const cookie = (name: string, value: string | number) =>
  `${name}=${String(value).replace(/[^\x21\x23-\x2b\x2d-\x3a\x3c-\x5b\x5d-\x7e]/g, encodeURIComponent)}`
