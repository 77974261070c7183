const SCHEMES = ['http', 'https', 'ftp', 'mailto', 'file', 'sms', 'tel', 'app']

/** Whether a link may lead to this address: it is inside the app, or its scheme can't run script. */
export function isSafeAddress(address: string): boolean {
  // Browsers drop these characters before they read the scheme.
  const [, scheme] = /^([^/?#]*?):/.exec(address.replace(/[\u0000-\u0020]/g, '')) ?? []
  return scheme === undefined || SCHEMES.includes(scheme.toLowerCase())
}
