/*
 * Checks which stored drafts the form for somebody new accepts, and how a refused person is kept
 * and handed back. The tests share the tab's storage, so the order of the calls matters.
 */
import { expect, test } from 'vitest'
import { leaveFor } from '@/core/openPage'
import { registerStates } from '@/core/router'
import { encodeParams } from '@/core/wayBack'
import { forgetOnceAdded, getDraftOfForm, getDraftOfPage, keepRefused, setKinfoldInviteData, takeRefused } from './inviteDraft'

registerStates([{ name: 'support', url: '/support/' }])
/**
 * Both ways back lead to the same page, but only the first says that a card opened the form.
 */
const [ofCard, ofList] = [true, undefined].map((isOfCard) => encodeParams({ back: 'support', isOfCard }))
const nell = { username: 'nell', relationship: 'cousin' }
/**
 * A record as `relationship` marks a draft of the form itself; `nell` has plain text there.
 */
const typed = { relationship: { id: 'aunt', display_text: 'Aunt', category: 'Extended Family', category_display: 'Extended Family' } }

test('somebody new begins with no account of another, nor with whom the member has given up', async () => {
  const shows = (draft: object, params?: string) => {
    setKinfoldInviteData(draft)
    return !!getDraftOfForm({ params })
  }
  // `otto` isn't the form's own draft. After "Back" he is a leftover suggestion,
  // so he is ignored. If the form opens anew, an outside view has passed him on.
  const otto = { relationship: 'uncle' }
  const all = () => [shows(nell, ofCard), shows(nell, ofList), shows({ ...nell, ...typed }), shows(typed, ofList), shows(typed), shows(otto, ofList)]
  expect(all()).toEqual([true, false, false, true, true, false])
  // From here on the form counts as opened anew. That turns round the last two results: `typed`
  // without `params` is dropped, and `otto` is accepted.
  await leaveFor<string>('support')
  expect(all()).toEqual([true, false, false, true, false, true])
})

test('somebody new who is refused once the member has left is there again, once, but no account of another', () => {
  // A username means that the person has an account, so nothing is kept.
  keepRefused({ ...typed, username: 'nell' })
  expect(takeRefused()).toBeUndefined()
  keepRefused({ ...typed, invitee_first_name: 'Rosa', status: 'SUGGESTION' })
  // The status is missing afterwards because `keepRefused` copies a fixed set of fields. The
  // second call finds nothing, as the first one removed the entry.
  expect([takeRefused(), takeRefused()]).toEqual([{ ...typed, invitee_first_name: 'Rosa' }, undefined])

  // Opening another person's page doesn't drop the refused one.
  keepRefused({ ...typed, invitee_first_name: 'Rosa' })
  // The stored draft has neither id, so both calls return before they reach `forgetRefused`.
  expect([getDraftOfPage({ kinfoldID: 101 }), getDraftOfPage({ inviteId: 202 })]).toEqual([undefined, undefined])
  // With `false` no draft is noted, so the returned function only passes its answer on.
  forgetOnceAdded(false)('invited again')
  expect(takeRefused()).toMatchObject({ invitee_first_name: 'Rosa' })
})
