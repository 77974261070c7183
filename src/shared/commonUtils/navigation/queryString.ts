/** The values of a query; a key without a value has the empty text. */
export function getQueryStringParams(query?: string): Record<string, string> {
  if (!query) return {}
  return Object.fromEntries(query.replace(/^[?#]/, '').split('&').map((pair) => {
    const [key = '', value = ''] = pair.split('=')
    return [key, decoded(value.replace(/\+/g, ' '))]
  }))
}

/** What an outside page returns to the app: the values behind the last "#" of the address. */
export const answerBehindHash = (address: string): Record<string, string> =>
  Object.fromEntries(new URLSearchParams(address.split('#').slice(1).pop()?.split('?').pop()))

export function decoded(text: string) {
  try { return decodeURIComponent(text) } catch { return text }
}

export const getHostName = (url: string): string =>
  url.split('/')[url.includes('://') ? 2 : 0]!.split(':')[0]!.split('?')[0]!
