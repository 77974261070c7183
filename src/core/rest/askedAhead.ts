declare global {
  interface Window { askedAhead?: { address: string, answer: Promise<Response> } }
}

/** The answer to a request that a script in `index.html` has already sent. It can be taken once. */
export function takeAhead(address: string): Promise<Response> | undefined {
  const ahead = globalThis.window?.askedAhead
  if (ahead?.address !== address) return undefined
  delete window.askedAhead
  return ahead.answer
}
