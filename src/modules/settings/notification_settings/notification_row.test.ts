/*
 * Mounts the row of one notification and checks its switches, their labels and what flipping one
 * sends.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import { behaviours } from '@/shared/behaviours'
import '../notifications/notificationService'
import NotificationRow from './notification_row.vue'

test('each way to be told has a switch of its own, which names what it is about', async () => {
  const update = vi.spyOn(Orvia.services.notificationService, 'updateNotificationPreference').mockResolvedValue(undefined as never)
  // Ids are the positions 0 to 2, and only id 0, Email, starts switched on.
  const ways = ['Email', 'Internal', 'Text Message'].map((delivery_name, id) => ({ delivery_name, is_on: !id, user_notification_preference_id: id }))
  const row = mount(NotificationRow, {
    props: { of: { notification_name: 'Time to refill', delivery_types: ways } }, global: { plugins: [behaviours] },
  })
  // Three ways go in and two switches come out: Internal gets none, and Text Message stands before
  // Email.
  const switches = row.findAll('label')
  expect(switches.map((one) => [one.text(), one.get('input').element.checked]))
    .toEqual([['Time to refill Text Message', false], ['Time to refill Email', true]])

  // The second switch is Email, hence id 0 below.
  await switches[1]!.get('input').setValue(false)
  expect(update.mock.calls).toEqual([[0, { is_on: false }]])
})
