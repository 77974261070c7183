import { expect, test } from 'vitest'
import { leaveFor } from '@/core/openPage'
import { registerStates } from '@/core/router'
import { encodeParams } from '@/core/wayBack'
import { getDraftOfForm, setKinfoldInviteData } from './inviteDraft'

registerStates(['support', 'kinfold'].map((name) => ({ name, url: `/${name}/` })))
const [ofCard, ofList] = [true, undefined].map((isOfCard) => encodeParams({ back: 'support', isOfCard }))
const nell = { username: 'nell', relationship: 'cousin' }
const typed = { relationship: { id: 'aunt', display_text: 'Aunt', category: 'Extended Family', category_display: 'Extended Family' } }

test('somebody new begins with no account of another; an invitation that was refused is there again', async () => {
  const shows = (draft: object, params?: string) => {
    setKinfoldInviteData(draft)
    return !!getDraftOfForm({ params })
  }
  const all = () => [shows(nell, ofCard), shows(nell, ofList), shows({ ...nell, ...typed }), shows(typed, ofList), shows(typed)]
  for (const page of ['support', 'kinfold', 'support']) {
    expect(all()).toEqual([true, false, false, true, true])
    await leaveFor<string>(page)
  }
})
