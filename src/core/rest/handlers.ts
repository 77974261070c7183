import { Orvia } from '../orvia'

/** What happens to every request and answer of the platform's API. */
export function installRestHandlers() {
  Orvia.services.Divurodarez.responseHandlers.push((body) => body && typeof body === 'object' && 'data' in body ? body.data : body)
}
