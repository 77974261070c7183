/*
 * Mounts the option picker with a dose whose status is 1 and which allows a change to 2 alone,
 * then clicks through the options. It checks which presses are ignored, what the list shows and
 * what is emitted.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { behaviours } from '../behaviours'
import ExpandableOptions from './expandable_options.vue'

test('only what is allowed can be chosen, and nothing else closes the list', async () => {
  const dose = reactive({ status: 1, allowed_status: [2] })
  const options = ['Not taken', 'Taken', 'Skipped'].map((display_text, place) => ({ value: place + 1, display_text }))
  const picker = mount(ExpandableOptions, {
    props: { modelValue: dose, options },
    global: { mocks: { $t: (text: string) => text }, plugins: [behaviours] },
  })
  // Finds an option among those shown at the moment, so a press on a hidden one throws. Pressing
  // "Skipped" therefore also proves that the list is open by then.
  const press = (text: string) => picker.findAll('.picker__option').find((option) => option.text() === text)!.trigger('click')
  await press('Not taken')
  await press('Skipped')
  await press('Not taken')
  expect(picker.findAll('.picker__option')).toHaveLength(3)

  await press('Taken')
  expect(picker.findAll('.picker__option').map((option) => option.text())).toEqual(['Taken'])
  expect(picker.emitted('change')).toEqual([[{ status: 2, oldStatus: 1 }]])
})
