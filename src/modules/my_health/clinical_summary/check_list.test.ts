import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { translate } from '@/core/texts/texts'
import { behaviours } from '@/shared/behaviours'
import CheckList from './check_list.vue'

test('"All" follows each choice, never ticks what is empty, and isn\'t ticked by a choice that leaves it out', async () => {
  const list = mount(CheckList, {
    props: {
      'modelValue': [1, 2], 'heading': 'What?', 'message': 'One at least',
      'options': [{ id: 1, text: 'Labs' }, { id: 2, text: 'Vitals' }, { id: 3, text: 'Surgeries', disabled: true }],
      'onUpdate:modelValue': (modelValue: number[]) => list.setProps({ modelValue }),
    },
    global: { plugins: [behaviours], mocks: { $t: translate } },
  })
  const boxes = list.findAll<HTMLInputElement>('input')
  const press = async (box: number) => {
    await boxes[box]!.trigger('change')
    await nextTick()
    return boxes.map(({ element }) => element.checked)
  }
  expect(await press(1)).toEqual([false, false, true, false])
  expect(await press(1)).toEqual([false, true, true, false])
  expect(await press(0)).toEqual([true, true, true, false])
  expect(await press(0)).toEqual([false, false, false, false])
  await list.setProps({ options: list.props('options').slice(0, 2) })
  await press(1)
  expect(await press(2)).toEqual([true, true, true, false])
  expect(await press(2)).toEqual([false, true, false, false])
})
