export interface VideoData { videoId: string, params: Record<string, string | number> }

/** The video that an address names, and the settings of its player. */
export function getVideoData(url: string): VideoData {
  const [videoId = '', query] = url.split('/').at(-1)!.split('?')
  const settings = query ? query.split('&').map((pair) => pair.split('=') as [string, string]) : []
  return { videoId, params: { ...Object.fromEntries(settings), controls: 1 } }
}
