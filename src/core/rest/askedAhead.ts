declare global {
  interface Window { askedAhead?: { address: string, answer: Promise<Response> } }
}

/** The answer to what the host page has asked for already; it serves once. */
export function takeAhead(address: string): Promise<Response> | undefined {
  const ahead = globalThis.window?.askedAhead
  if (ahead?.address !== address) return undefined
  delete window.askedAhead
  return ahead.answer
}
