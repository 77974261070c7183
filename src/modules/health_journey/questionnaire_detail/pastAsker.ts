import { encodeWayBack, levelBefore, readWayBack } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'

/** For the answers to what no challenge asked: that is done, and so is the page that led here. "Back" passes it by. */
export const pastAsker = (): BackParams => ({ params: { params: encodeWayBack(levelBefore(readWayBack())) } })
