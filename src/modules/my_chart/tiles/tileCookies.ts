/** The portal doesn't decode the values, so only characters that cookies can't contain are encoded. */
export const cookie = (name: string, value: string | number) =>
  `${name}=${String(value).replace(/[^\x21\x23-\x2b\x2d-\x3a\x3c-\x5b\x5d-\x7e]/g, encodeURIComponent)}`
