/*
 * Runs the activity list controller against mocked services and checks the feed, the member lists
 * and the answers to invitations. `beforeEach` sets harmless default answers, and a test replaces
 * those it depends on before it starts the controller with route params. Stopping the scope ends a
 * visit, but accepted tokens are kept outside the controller and outlive it. That is why tests use
 * tokens of their own, unless a repeated visit is the point.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { runController } from '@/core/screens'
import { inBrowser, inTab } from '@/core/storage/stored'
import '@/services'
import '@/shared/commonUtils/later'
import '../kinfoldService'
import { kinfoldActivityListCtrl } from './kinfoldActivityListCtrl'

beforeEach(() => {
  const { kinfoldService, userInteractionService } = Orvia.services
  vi.spyOn(kinfoldService, 'getActivityList').mockResolvedValue([])
  vi.spyOn(kinfoldService, 'getKinfoldMembers').mockResolvedValue([])
  vi.spyOn(kinfoldService, 'getKinfoldInviteUpdatesCount').mockResolvedValue({})
  vi.spyOn(kinfoldService, 'getAgeOfConsent').mockResolvedValue(13)
  vi.spyOn(userInteractionService, 'openExplainerModal').mockResolvedValue(null)
})

test('whoever opens the page at their family finds those who have joined since the last time', async () => {
  const { kinfoldService } = Orvia.services
  Orvia.rootScope.isMobileView = true
  // Plays the platform's counter: 1 until the controller resets it. Resetting before counting
  // would give 0, and the list wouldn't reload.
  let joined = 1
  vi.spyOn(kinfoldService, 'getKinfoldInviteUpdatesCount').mockImplementation(async () => ({ updates_count: joined }) as never)
  vi.spyOn(kinfoldService, 'resetKinfoldInviteUpdatesCount').mockImplementation(async () => { joined = 0 })
  const members = [{ first_name: 'Ben' }]
  // Each answer is a new array, so a member added later can't slip into a list that was handed out
  // before.
  vi.spyOn(kinfoldService, 'getKinfoldMembers').mockImplementation(async () => [...members] as never)
  // Cora exists only once the promises are cleared, so a length of 2 shows that the family was
  // really asked for again.
  vi.spyOn(kinfoldService, 'clearKinfoldPromises').mockImplementation(() => { members[1] = { first_name: 'Cora' } })

  const { scope, vm } = runController(kinfoldActivityListCtrl, { params: { tab: 'family' } })
  await vi.waitFor(() => expect((vm as kinfoldActivityListCtrl).lists.family.data).toHaveLength(2))
  await vi.waitFor(() => expect(joined).toBe(0))
  scope.stop()
})

test('the feed introduces Kinfold, the family doesn\'t', async () => {
  const introduction = vi.spyOn(Orvia.services.userInteractionService, 'openExplainerModal').mockClear()
  // On a wide screen `openTab` falls back to the first tab, the feed, and the introduction would
  // open at once.
  Orvia.rootScope.isMobileView = true
  const { scope, vm } = runController(kinfoldActivityListCtrl, { params: { tab: 'family' } })
  // A timer fires after the promise callbacks that are already waiting, so a wrong introduction
  // would have been requested by now.
  await new Promise((done) => { setTimeout(done) })
  expect(introduction).not.toHaveBeenCalled()
  const { openTab } = vm as kinfoldActivityListCtrl
  openTab('activity')
  await vi.waitFor(() => expect(introduction).toHaveBeenCalledOnce())
  scope.stop()
})

test('an invitation is accepted once, though "Back" leads to its link again', async () => {
  // The first try fails with 500, which takes the token out of `accepted`, so the second visit
  // sends it again. That one succeeds, the token stays, and the third visit sends nothing: two
  // calls in all.
  const accept = vi.spyOn(Orvia.services.kinfoldService, 'inviteAcceptUsingToken').mockRejectedValueOnce({ status: 500 }).mockResolvedValue({})
  const open = async () => {
    const { scope } = runController(kinfoldActivityListCtrl, { params: { acceptInviteToken: 'INV1' } })
    await new Promise((done) => { setTimeout(done) })
    scope.stop()
  }
  await open()
  await open()
  expect(accept, 'again after a failure').toHaveBeenCalledTimes(2)
  await open()
  expect(accept).toHaveBeenCalledTimes(2)
})

test('after an acceptance the page tells that nobody knows for whom the member may act now', async () => {
  const { kinfoldService } = Orvia.services
  vi.spyOn(kinfoldService, 'inviteAcceptUsingToken').mockResolvedValue({})
  // The acceptance itself works and only the request that follows it fails, once, so loading again
  // must clear the error.
  vi.spyOn(kinfoldService, 'getKinfoldSwitchChoices').mockRejectedValueOnce({ status: 500 }).mockResolvedValue([])
  const { scope, vm } = runController(kinfoldActivityListCtrl, { params: { acceptInviteToken: 'INV4' } })
  const page = vm as kinfoldActivityListCtrl
  // `choices` is undefined until an acceptance has succeeded, hence the optional access.
  await vi.waitFor(() => expect(page.choices?.error).toBeTruthy())
  await page.choices!.load()
  expect(page.choices!.error).toBeUndefined()
  scope.stop()
})

test.each([
  ['was sent before a reload counts as accepted', 'INV2', 1], ['nobody has sent before is told as refused', 'INV3', 0],
  ['another tab has accepted counts as accepted', 'INV5', 1],
])('a refused invitation that %s', async (_, acceptInviteToken, thanks) => {
  const { commonUtils, kinfoldService } = Orvia.services
  vi.spyOn(kinfoldService, 'inviteAcceptUsingToken').mockRejectedValue({ status: 400 })
  const toast = vi.spyOn(commonUtils, 'showSuccessToast').mockReset()
  // INV2 is in the list of sent tokens and INV5 in that of accepted ones. For either, a 400 is
  // taken as proof of an earlier success, while INV3 is in neither list and is refused.
  inTab<string[]>('sentInvitations').set(['INV2'])
  inBrowser<string[]>('acceptedInvitations').set(['INV5'])
  // A second visit has the same result: a refused invitation stays refused, and an accepted one shows no second toast.
  for (const time of [1, 2]) {
    const { scope, vm } = runController(kinfoldActivityListCtrl, { params: { acceptInviteToken } })
    await new Promise((done) => { setTimeout(done) })
    // The toast calls add up over both visits. INV2 gives [1, false] each time, because the second
    // visit finds the token in `accepted` and stops early. INV3 gives [0, true] each time, because
    // a refusal removes it again.
    expect([toast.mock.calls.length, !!(vm as kinfoldActivityListCtrl).accepting.failure], `time ${time}`).toEqual([thanks, !thanks])
    scope.stop()
  }
})

test('what has been acknowledged doesn\'t come back with a feed that was asked for before', async () => {
  const { kinfoldService } = Orvia.services
  // The two ids differ on purpose: 31 is sent to the platform, while 3 finds the card to take
  // away.
  const request = { id: 3, category: 'PROXY_DATA_REQUEST', text: '', details: { id: 31 } }
  vi.spyOn(kinfoldService, 'acknowledgeActivity').mockResolvedValue(undefined)
  const { scope, vm } = runController(kinfoldActivityListCtrl, { params: {} })
  const { acknowledgeActivity, feed } = vm as kinfoldActivityListCtrl
  await vi.waitFor(() => expect(feed.isLoading).toBe(false))

  // Holds the feed's answer back until the test calls `arrive`.
  let arrive = (_: object[]) => {}
  // Only this one request is held back. The one that follows the acknowledgement gets the empty
  // default again.
  vi.mocked(kinfoldService.getActivityList).mockReturnValueOnce(new Promise((resolve) => { arrive = resolve }))
  void feed.load()
  await acknowledgeActivity(request)
  // The outdated answer arrives last and still has the card, yet it must not replace the newer
  // feed.
  arrive([request])
  await vi.waitFor(() => expect(feed.isLoading).toBe(false))
  expect(feed.data).toEqual([])
  scope.stop()
})

test.each([
  ['goes when the member comes back to this one', false], ['says so when it is answered here, too', true],
])('an invitation that was answered in another tab %s', async (_, isPressed) => {
  const { kinfoldService } = Orvia.services
  const details = { token: 'INV6' }
  const feed = vi.mocked(kinfoldService.getActivityList).mockResolvedValue([{ id: 1, category: 'KINFOLD_INVITE', text: '', details }])
  const config = { url: '', method: 'POST', params: {} }
  vi.spyOn(kinfoldService, 'inviteAcceptUsingToken').mockRejectedValue(
    new ApiError(400, { status: 400, data: { data: { token: ['It has been declined.'] } }, config }))
  const { scope, vm } = runController(kinfoldActivityListCtrl, { params: {} })
  const page = vm as kinfoldActivityListCtrl
  await vi.waitFor(() => expect(page.feed.data).toHaveLength(1))

  // From here on the platform no longer lists the invitation, as if another tab had answered it.
  feed.mockResolvedValue([])
  // Pressing gets the refusal, which reloads the feed and gives the reason. Without a press, the
  // event alone has to make the page read the feed again, and no failure may show.
  if (isPressed) await page.acceptInvitation(details.token)
  else document.dispatchEvent(new Event('visibilitychange'))
  await vi.waitFor(() => expect(page.feed.data).toEqual([]))
  expect(page.accepting.failure).toBe(isPressed ? 'It has been declined.' : undefined)
  scope.stop()
})
