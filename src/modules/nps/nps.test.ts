// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { AppRatingSettings } from '@/core/settings/records'
import { getEligibleEventAndTriggerNpsModal } from '@/shared/commonUtils/dialogs/journeys/getEligibleEventAndTriggerNpsModal'
import { askForRating } from './askForRating'
import './npsService'

/**
 * The spies below replace methods on these same registered instances, so code that looks the
 * services up through `Orvia` meets the spies too.
 */
const { appStorage, modalService, npsService } = Orvia.services
/**
 * Each function belongs to one platform: the rows below expect `promptForRating` on Android and
 * `requestPrompt` on iOS.
 */
const phone = { promptForRating: vi.fn(async () => '{"status":"later"}'), requestPrompt: vi.fn() }
const services = {
  appStorage, npsService, mixPanelService: { trackEvent() {} }, deviceService: { ready: Promise.resolve({ appRating: phone }) },
} as unknown as Services
const answer = (settings: AppRatingSettings) => vi.spyOn(npsService, 'getAppRatingTriggerDetail').mockResolvedValue(settings)
// Clears the recorded calls but keeps the implementations, so each row counts its prompts from
// zero.
beforeEach(() => { vi.clearAllMocks() })

const store = { store_details: { ios_app_id: '1' } }
// The pair in `prompts` has the order [promptForRating calls, requestPrompt calls], so [0, 1]
// means a single prompt on iOS.
test.each<[platform: 'isAndroid' | 'isIOS', AppRatingSettings, prompts: [android: number, ios: number]]>([
  ['isAndroid', { android_allowed: true, show_app_rating_prompt: false }, [1, 0]],
  ['isAndroid', { android_allowed: false, show_app_rating_prompt: true, ...store }, [0, 0]],
  ['isIOS', { show_app_rating_prompt: true, ...store }, [0, 1]],
  ['isIOS', { show_app_rating_prompt: false, ...store }, [0, 0]],
  ['isIOS', { show_app_rating_prompt: true, store_details: { ios_app_id: '' } }, [0, 0]],
])('%s, %j: the dashboard, opened twice on a slow line, prompts %j times for a rating', async (platform, settings, prompts) => {
  // Both flags are reset before the computed key sets one, or the platform of the previous row
  // would stay on.
  Object.assign(Orvia.rootScope, { isAndroid: false, isIOS: false, [platform]: true })
  answer(settings)
  // Not awaited, so the second call starts while the first is still under way. Together they may
  // prompt once, not twice.
  void askForRating(services, false)
  await askForRating(services, false)
  expect([phone.promptForRating, phone.requestPrompt].map(({ mock }) => mock.calls.length)).toEqual(prompts)
})

test('several events at once ask for one opinion, and the next one asks again', async () => {
  vi.useFakeTimers()
  vi.spyOn(npsService, 'getEligibleEvent').mockResolvedValue({ eligible_event_list: [] })
  // Replaced at each opening by the function that ends the dialog opened last.
  let close = () => {}
  const open = vi.spyOn(modalService, 'open').mockImplementation(() =>
    ({ result: new Promise<void>((resolve) => { close = resolve }) }) as never)
  const happens = async () => {
    // Two groups of events arrive in the same moment, before either has its answer.
    await Promise.all([getEligibleEventAndTriggerNpsModal(['a']), getEligibleEventAndTriggerNpsModal(['b'])])
    await vi.runAllTimersAsync()
  }
  await happens()
  await happens()
  // Two rounds make four calls by now, yet the first dialog is still open, so it remains the only
  // one.
  expect(open).toHaveBeenCalledOnce()
  // Settles the dialog's `result`. Only then may the next round open a second one.
  close()
  await happens()
  expect(open).toHaveBeenCalledTimes(2)
})
