import { OV_CONSTANTS } from '@/core/constants'

/** Whether an iframe may show the address: only our own pages and the hosts of our videos. */
export function isTrustedEmbed(address: string): boolean {
  try {
    const { href, origin } = new URL(address, location.href)
    return OV_CONSTANTS.resourceUrls.some((pattern) =>
      pattern === 'self' ? origin === location.origin : href.startsWith(pattern.replace('**', '')))
  } catch { return false }
}
