/*
 * Mounts the reminder fields with instructions that are over the limit from the start, and checks
 * that the length message appears only once they get longer.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { translate } from '@/core/texts/texts'
import { behaviours } from '@/shared/behaviours'
import ReminderFields from './reminder_fields.vue'
import { newReminder } from './reminderForm'

test('instructions that came longer than the field allows may stay so, but not grow', async () => {
  // Thirteen times 31 characters, less the last space, makes 402.
  const taper = 'Take one tablet less each day. '.repeat(13).trim()
  const fields = mount(ReminderFields, {
    props: { reminder: newReminder(taper) }, global: { plugins: [behaviours], mocks: { $t: translate } },
  })
  const isTooLong = () => fields.text().includes('maximum length')
  expect(isTooLong()).toBe(false)
  await fields.get('textarea').setValue(`${taper} Stop.`)
  expect(isTooLong()).toBe(true)
})
