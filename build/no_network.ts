// Requests that a test doesn't answer itself fail as if offline, so other servers on this machine change nothing.
if ('document' in globalThis) globalThis.fetch = () => Promise.reject(new TypeError('Failed to fetch'))
