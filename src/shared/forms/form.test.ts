import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { Orvia } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import FloatingInput from '../form_fields/floating_input.vue'
import OvForm from './ov_form.vue'
import { useForm } from './useForm'

function show(save = vi.fn()) {
  const vm = reactive({ form: useForm(), email: '', nickname: '' })
  const updates: unknown[] = []
  const field = (name: 'email' | 'nickname', rules: object) => h(FloatingInput<string>, {
    name, label: name, modelValue: vm[name], 'onUpdate:modelValue': (value: string) => { vm[name] = value }, ...rules,
  })
  const page = mount(defineComponent(() => () => h(OvForm, { form: vm.form, onSubmit: save }, () => [
    field('email', { type: 'email', required: true }), field('nickname', { maxLength: 5 }),
  ])), {
    attachTo: document.body,
    global: {
      mocks: { $t: translate }, plugins: [behaviours],
      mixins: [{ updated() { if (this.$options.__name === 'floating_input') updates.push(this.$props.name) } }],
    },
  })
  return { vm, page, save, updates, input: (name: string) => page.get<HTMLInputElement>(`[name=${name}]`) }
}

test('a wrong form is not sent: it tells what is wrong and leads there', async () => {
  const { vm, page, save, input } = show()
  expect(page.text()).not.toContain('This is required.')
  await page.get('form').trigger('submit')
  await flushPromises()

  expect(save).not.toHaveBeenCalled()
  expect(page.text()).toContain('This is required.')
  expect(document.activeElement).toBe(input('email').element)
  expect(vm.form.fields.email?.errors).toEqual(['required'])
})

test('what nobody can change keeps no form from being sent', async () => {
  const form = useForm()
  const save = vi.fn()
  const page = mount(OvForm, {
    props: { form, onSubmit: save }, global: { mocks: { $t: translate }, plugins: [behaviours] },
    slots: { default: () => h(FloatingInput<string>, { label: 'Email', type: 'email', modelValue: 'none', disabled: true }) },
  })
  await page.get('form').trigger('submit')
  await vi.waitFor(() => expect(save).toHaveBeenCalled())
})

test('a right form is sent once while its handler runs, and shows what the server refuses', async () => {
  let answer = () => {}
  const { vm, page, save, input } = show(vi.fn(() => new Promise<void>((resolve) => { answer = resolve })))
  await input('email').setValue('ada@sample.test')
  await page.get('form').trigger('submit')
  await page.get('form').trigger('submit')
  expect(save).toHaveBeenCalledOnce()

  vm.form.setError('email', 'This email is taken.')
  answer()
  await flushPromises()
  expect(page.text()).toContain('This email is taken.')

  await input('email').setValue('ada2@sample.test')
  expect(page.text()).not.toContain('This email is taken.')
  expect(vm.form.valid).toBe(true)
})

test.each([
  ['after it was sent is told as not saved', 'late', ['Your last changes weren’t saved']], ['before that is sent', '', []],
  ['while something is checked first is sent, too', 'checked', []],
])('what is changed %s', async (_, moment, told) => {
  const notices: string[] = []
  Orvia.rootScope.notification = { next: (notice) => { notices.push(notice!.heading!) } }
  let answer = () => {}
  let check = () => {}
  const { vm, page, input } = show(vi.fn(async () => {
    if (moment === 'checked') await new Promise<void>((resolve) => { check = resolve })
    return saving.send(() => new Promise<void>((resolve) => { answer = resolve }))
  }))
  const saving = sending(() => 'Not saved.', { form: vm.form })
  await input('email').setValue('ada@sample.test')
  await page.get('form').trigger('submit')
  if (moment) await input('email').setValue('ben@sample.test')
  check()
  await flushPromises()
  answer()
  await flushPromises()
  expect(notices).toEqual(told)
})

test('fields without a name are all there, and a refusal that is about no field reaches none of them', () => {
  const form = useForm()
  const field = () => reactive({ name: '', errors: [], valid: true, touched: false, dirty: false, refusal: '', element: () => null })
  const both = [field(), field()]
  for (const one of both) form.join(one)
  form.setError('', 'Too late.')
  expect(Object.values(form.fields).map((one) => one?.refusal)).toEqual(['', ''])
})

test('typing redraws that field alone, and a text that grows too long is told at once', async () => {
  const { page, updates, input } = show()
  await input('nickname').setValue('Addie')
  expect(new Set(updates)).toEqual(new Set(['nickname']))
  expect(page.find('.field__message').exists()).toBe(false)
  await input('nickname').setValue('Adelaide')
  expect(page.text()).toContain('The text entered exceeds the maximum length of 5')
})

test.each([
  ['a mouse', ['pointerdown', 'blur', 'pointerup', 'click']],
  ['a finger', ['pointerdown', 'pointerup', 'blur', 'click']],
])('with %s nothing moves between a press and its click', async (_, events) => {
  const { page, input } = show()
  const isTold = () => page.text().includes('This is required.')
  const told = []
  for (const event of events) {
    await (event === 'blur' ? input('email') : page).trigger(event)
    told.push(isTold())
  }
  expect(told).not.toContain(true)
  await vi.waitFor(() => expect(isTold()).toBe(true))
})
