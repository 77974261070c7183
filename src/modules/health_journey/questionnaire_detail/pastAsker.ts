import { encodeWayBack, levelBefore, readWayBack } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'

/** Way back for answers without a challenge: past the questionnaire, and past the page that led to it. */
export const pastAsker = (): BackParams => ({ params: { params: encodeWayBack(levelBefore(readWayBack())) } })
