import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import { kinfoldMembers } from '@/shared/commonUtils/member/kinfoldMembers'

test('whoever has joined stays in the list of accounts, though an older answer comes later', async () => {
  const { Divurodarez, kinfoldService } = Orvia.services
  const answers: ((members: object[]) => void)[] = []
  const get = () => new Promise((resolve) => { answers.push(resolve) })
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ inBackground: () => ({ get }) } as never)

  const older = kinfoldService.getKinfoldSwitchChoices()
  const newer = kinfoldService.refreshKinfoldSwitchChoices()
  answers[1]!([{ username: 'alma' }, { username: 'ben' }])
  await newer
  answers[0]!([{ username: 'alma' }])
  expect(await older, 'whoever has waited for it').toHaveLength(2)
  expect(kinfoldMembers.get()).toHaveLength(2)
})

test('a removal whose answer got lost is not hidden by the list from before', async () => {
  const { Divurodarez, kinfoldService } = Orvia.services
  const get = vi.fn().mockResolvedValueOnce([{ kinfold_id: 1 }]).mockResolvedValue([])
  const element = { get, inBackground: () => element, remove: () => Promise.reject(new Error('lost')) }
  vi.spyOn(Divurodarez, 'one').mockReturnValue(element as never)
  expect(await kinfoldService.getKinfoldMembers({ family: true })).toHaveLength(1)
  await kinfoldService.kinfoldMemberRemove(1).catch(() => {})
  expect(await kinfoldService.getKinfoldMembers({ family: true })).toHaveLength(0)
})

test('whoever has nobody yet gets an empty list, though the platform sends `null`', async () => {
  const { Divurodarez, kinfoldService } = Orvia.services
  vi.spyOn(Divurodarez, 'one').mockReturnValue({ inBackground: () => ({ get: async () => null }) } as never)
  expect(await Promise.all([
    kinfoldService.getKinfoldMembers({ friends: true }), kinfoldService.refreshKinfoldSwitchChoices(), kinfoldService.getActivityList([]),
  ])).toEqual([[], [], []])
})
