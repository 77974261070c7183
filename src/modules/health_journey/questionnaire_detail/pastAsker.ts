import { encodeWayBack, levelBefore, readWayBack } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'

/** Way back from the answers if there is no challenge: skips the page that opened the questionnaire. */
export const pastAsker = (): BackParams => ({ params: { params: encodeWayBack(levelBefore(readWayBack())) } })
