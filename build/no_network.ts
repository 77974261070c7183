// What a test in the test browser doesn't answer itself fails like without a network, whatever else this machine serves.
if ('document' in globalThis) globalThis.fetch = () => Promise.reject(new TypeError('Failed to fetch'))
