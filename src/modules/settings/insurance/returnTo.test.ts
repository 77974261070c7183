import { expect, test } from 'vitest'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { registerStates, router } from '@/core/router'
import { returnTo } from './returnTo'

registerStates(['dashboard', 'profile', 'support', 'id_cards', 'add_id_card'].map((name) => ({ name, url: `/${name}/?params&card` })))

test.each([
  ['the wallet', 'id_cards', 'profile'],
  ['elsewhere', 'support', 'dashboard'],
])('"Back" passes by the form of what was added from %s', async (_, asker, before) => {
  await leaveFor<string>('profile')
  await openPage<string>(asker)
  await openPage<string>('add_id_card')
  await returnTo('id_cards', { replace: true }, { card: '9' })
  expect([router.globals.current.name, router.globals.params.card]).toEqual(['id_cards', '9'])
  await leadBack<string>('dashboard')
  expect(router.globals.current.name).toBe(before)
})
