// Most user agents also name the browsers they descend from, so the order matters.
const BROWSERS: [name: string, version: RegExp][] = [
  ['Microsoft Edge', /Edg(?:A|iOS)?\/([\d.]+)/],
  ['Opera', /OPR\/([\d.]+)/],
  ['Samsung Internet', /SamsungBrowser\/([\d.]+)/],
  ['Firefox', /(?:Firefox|FxiOS)\/([\d.]+)/],
  ['Chrome', /(?:Chrome|CriOS)\/([\d.]+)/],
  ['Safari', /Version\/([\d.]+).* Safari/],
]
const SYSTEMS: [name: string, sign: RegExp][] = [
  ['iOS', /iPhone|iPad|iPod/], ['Android', /Android/], ['Windows', /Windows/], ['Mac OS X', /Macintosh/],
  ['Chrome OS', /CrOS/], ['Linux', /Linux/],
]

/** Undefined for unknown browsers. */
export function detectBrowser(userAgent: string) {
  for (const [Browser, version] of BROWSERS) {
    const found = version.exec(userAgent)
    if (!found) continue
    return { OS: SYSTEMS.find(([, sign]) => sign.test(userAgent))?.[0], Browser, 'Browser Version': found[1] }
  }
}
