import { OV_CONSTANTS } from '@/core/constants'

const ADDRESS = new RegExp(OV_CONSTANTS.regexPatterns.youtubeUrl)

/** The video's id when the address is one of the video-sharing service. */
export function getVideoId(url: string): string | false {
  const id = ADDRESS.exec(url)?.[7]
  return id?.length === 11 ? id : false
}
