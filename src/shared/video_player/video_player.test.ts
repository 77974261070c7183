import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import { kindOf } from './players'
import VideoPlayer from './video_player.vue'

// The last two rows show that a capital extension or a query after it turns a file into a page.
test.each([
  ['https://player.vimeo.com/video/1?h=2', 'vimeo'],
  ['https://www.youtube.com/embed/abc', 'youTube'],
  ['https://files.example/walk.mp4', 'file'],
  ['https://files.example/walk.MP4', 'page'],
  ['https://files.example/walk.mp4?width=2', 'page'],
])('%s is played as %s', (address, kind) => {
  expect(kindOf(address)).toBe(kind)
})

const UNSTARTED = -1
const PLAYING = 1
const PAUSED = 2
// Only a video that the hold itself paused is started again. An unstarted one isn't paused, so it
// gets both calls, while one that ends during the hold isn't replayed.
test.each([
  ['goes on after it was playing', PLAYING, false, ['pause', 'play']],
  ['goes on when nobody had started it', UNSTARTED, false, ['pause', 'play']],
  ['stays paused', PAUSED, false, []],
  ['stays at its end', PLAYING, true, ['pause']],
])('a video that had to wait %s', async (_, state, isOver, asked) => {
  const calls: string[] = []
  const created = vi.fn()
  // The state is fixed for each row; calling pause or play doesn't change it.
  vi.stubGlobal('YT', { Player: class {
    constructor(_place: HTMLElement, settings: object) { created(settings) }
    playVideo() { calls.push('play') }
    pauseVideo() { calls.push('pause') }
    getPlayerState() { return state }
  } })
  const shown = mount(VideoPlayer, {
    props: { address: 'https://www.youtube.com/embed/abc?rel=0&start=5&origin=https://a.example/' }, attachTo: document.body,
    global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  await flushPromises()
  const [{ events, ...settings }] = created.mock.calls[0]!
  // The id comes from the path and the settings from the query, as strings. `controls` isn't in
  // the address but is added.
  expect(settings).toEqual({ videoId: 'abc', playerVars: { rel: '0', start: '5', origin: 'https://a.example/', controls: 1 } })

  await shown.setProps({ isHeld: true })
  await flushPromises()
  // YouTube reports the end of a video as state 0.
  if (isOver) events.onStateChange({ data: 0 })
  await shown.setProps({ isHeld: false })
  await flushPromises()
  expect(calls).toEqual(asked)
  expect(shown.emitted('ended')?.length ?? 0).toBe(isOver ? 1 : 0)
})

test('a page that is not ours is a link, and nobody has to wait for its end', async () => {
  const shown = mount(VideoPlayer, {
    props: { address: 'https://videos.example/walk' }, global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  expect(shown.find('iframe').exists()).toBe(false)
  expect(shown.get('a').attributes()).toMatchObject({ href: 'https://videos.example/walk', target: '_blank' })
  // Both events come without a press, so whoever waits for the end of the video can go on at once.
  expect(Object.keys(shown.emitted())).toEqual(['ready', 'ended'])
})
