import { Orvia } from '@/core/orvia'

/** The next reads fetch fresh data. */
export const emptyHttpCache = () => Orvia.services.Divurodarez.emptyHttpCache()
