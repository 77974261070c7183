/*
 * Passes the call on to the service, which is looked up only when needed.
 */
import { Orvia } from '@/core/orvia'

export const emptyHttpCache = () => Orvia.services.Divurodarez.emptyHttpCache()
