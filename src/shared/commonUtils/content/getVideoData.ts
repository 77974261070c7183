export interface VideoData { videoId: string, params: Record<string, string | number> }

/** The video that an address names, and the settings of its player. */
export function getVideoData(url: string): VideoData {
  // Settings may hold an address with slashes, so the id is read from the path alone.
  const [path = '', query] = url.split('?')
  const settings = query ? query.split('&').map((pair) => pair.split('=') as [string, string]) : []
  return { videoId: path.split('/').at(-1)!, params: { ...Object.fromEntries(settings), controls: 1 } }
}
