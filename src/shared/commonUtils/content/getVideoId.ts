import { OV_CONSTANTS } from '@/core/constants'

const ADDRESS = new RegExp(OV_CONSTANTS.regexPatterns.youtubeUrl)

/** The video's id, or false if the address isn't YouTube's. */
export function getVideoId(url: string): string | false {
  const id = ADDRESS.exec(url)?.[7]
  return id?.length === 11 ? id : false
}
