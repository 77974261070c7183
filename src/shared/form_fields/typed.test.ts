import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h, withDirectives } from 'vue'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import { mixpanelEvent } from '../behaviours/mixpanelEvent'
import type { PickerData } from '../date_picker/date-picker-modal/DatePickerCtrl'
import DatePicker from '../date_picker/date_picker.vue'
import FloatingInput from './floating_input.vue'
import FloatingSelect from './floating_select.vue'
import FloatingTextarea from './floating_textarea.vue'

const global = { mocks: { $t: translate }, plugins: [behaviours] }

test.each([
  ['+1 (205) 555-0142', { type: 'tel', onlyDigits: true }, '2055550142'],
  ['+1 (205) 555-0142', { type: 'tel', mask: '999-999-9999' }, '205-555-0142'],
  ['1-205-555-0142 ext. 12', { type: 'tel', mask: '999-999-9999' }, '205-555-0142'],
  ['+44 20 7946 0958', { type: 'tel', mask: '999-999-9999' }, undefined],
  ['12055550142', { onlyDigits: true }, '12055550142'],
  ['123 456', { isNumberOnly: true, maxWithDisable: 6 }, '123456'],
] as const)('"%s", pasted into a field with %o, becomes "%s"', async (pasted, rules, value) => {
  const field = mount(FloatingInput<string>, { props: { label: 'Number', modelValue: '', ...rules }, global })
  await vi.dynamicImportSettled()
  await field.get('input').setValue(pasted)
  expect(field.get('input').element.value).toBe(value ?? '')
  expect(field.emitted('update:modelValue')).toEqual(value && [[value]])
})

test.each<[string, string, string, object, string]>([
  ['Backspace', '(202)|555-0164', 'deleteContentBackward', { validatePhone: true }, '(202|) 555-0164'],
  ['Delete', '(202| 555-0164', 'deleteContentForward', { validatePhone: true }, '(202) |555-0164'],
  ['the last digit that was missing', '2025|550164', 'insertText', { validatePhone: true }, '(202) 5|55-0164'],
  ['a letter', '20x|25550164', 'insertText', { onlyDigits: true }, '20|25550164'],
  ['a letter behind the point', '28.x|4', 'insertText', { type: 'number' }, '28.|4'],
  ['one digit too many', '127|345', 'insertText', { isNumberOnly: true, maxWithDisable: 5 }, '12|345'],
])('%s leaves the caret where it was typed: "%s"', async (_, typed, inputType, rules, shown) => {
  const field = mount(FloatingInput<string>, { props: { label: 'Number', modelValue: shown.replace('|', ''), ...rules }, global, attachTo: document.body })
  await vi.dynamicImportSettled()
  const { element } = field.get('input')
  element.value = typed.replace('|', '')
  element.setSelectionRange(typed.indexOf('|'), typed.indexOf('|'))
  await field.get('input').trigger('input', { inputType })
  expect(`${element.value.slice(0, element.selectionStart!)}|${element.value.slice(element.selectionStart!)}`).toBe(shown)
})

const SIX_DIGITS = { isNumberOnly: true, maxWithDisable: 6 }
test.each([
  ['654 321|123456', SIX_DIGITS], ['123456654 321|', SIX_DIGITS], ['1654 321|23', SIX_DIGITS], ['123456654 321|', { autocomplete: 'one-time-code' }],
])('a whole code, pasted beside a wrong one, takes its place: "%s" with %o', async (pasted, rules) => {
  const modelValue = pasted.replace('654 321|', '')
  const field = mount(FloatingInput<string>, { props: { label: 'Code', modelValue, ...rules }, global })
  const { element } = field.get('input')
  element.value = pasted.replace('|', '')
  element.setSelectionRange(pasted.indexOf('|'), pasted.indexOf('|'))
  await field.get('input').trigger('input', { inputType: 'insertFromPaste', data: '654 321' })
  expect([element.value, field.emitted('update:modelValue')]).toEqual(['654321', [['654321']]])
})

test('a recovery code stays whole while a phone composes its second word', async () => {
  const field = mount(FloatingInput<string>, { props: { label: 'Code', modelValue: 'abcd-', autocomplete: 'one-time-code' }, global })
  field.get('input').element.value = 'abcd-efghij'
  await field.get('input').trigger('input', { inputType: 'insertCompositionText', data: 'efghij', isComposing: true })
  expect(field.emitted('update:modelValue')).toEqual([['abcd-efghij']])
})

test('a message describes its field once the member has left it: screen readers would read it into the typing', async () => {
  const field = mount(FloatingInput<string>, { props: { label: 'Weight', modelValue: 'much', isErrored: true }, global })
  const isDescribed = () => !!field.get('input').attributes('aria-describedby')
  await field.get('input').setValue('more')
  expect(isDescribed()).toBe(false)
  await field.get('input').trigger('focusout')
  expect(isDescribed()).toBe(true)
})

test.each([
  ['what is typed about health', {}, 'off', 'off'],
  ['a member\'s own city', { autocomplete: 'address-level2' }, 'address-level2', 'address-level2'],
  ['a hospital\'s password', { type: 'password', isForeign: true }, 'new-password', 'one-time-code'],
] as const)('browsers are told what to do with %s', async (_, rules, empty, filled) => {
  const field = mount(FloatingInput<string>, { props: { label: 'Entry', modelValue: '', ...rules }, global })
  const { element } = field.get('input')
  expect(element.autocomplete).toBe(empty)
  await field.get('input').setValue('Homewood')
  expect(element.autocomplete).toBe(filled)
})

test('two lines stand apart in a field of one line', () => {
  const field = mount(FloatingInput<string>, { props: { label: 'Dose', modelValue: 'EpiPen: 1\n2 after ten minutes' }, global })
  expect(field.get('input').element.value).toBe('EpiPen: 1 2 after ten minutes')
})

test('what a menu cuts from the middle of a date takes nothing else along, and comes back with "Undo"', async () => {
  const field = mount(DatePicker, { props: { modelValue: '1950-05-14' }, global, attachTo: document.body })
  await vi.dynamicImportSettled()
  const { element } = field.get('input')
  element.focus()
  element.setSelectionRange(10, 10)
  await field.get('input').trigger('keydown', { key: 'End' })
  element.setSelectionRange(3, 5)
  await field.get('input').trigger('beforeinput', { inputType: 'deleteByCut' })
  element.value = '05//1950'
  element.setSelectionRange(3, 3)
  await field.get('input').trigger('input', { inputType: 'deleteByCut' })
  expect(element.value).toBe('05/19/50')
  await field.get('input').trigger('beforeinput', { inputType: 'historyUndo' })
  expect(element.value).toBe('05/14/1950')
  expect(moment(field.emitted('change')?.at(-1)?.[0] as moment.Moment).format('L')).toBe('05/14/1950')
})

test.each<[string, object, unknown, string, string?]>([
  ['28,4', { type: 'number' }, 28.4, ''], ['1,240', { type: 'number', integer: true }, 1240, ''],
  ['1,5', { type: 'number', integer: true }, 1.5, 'Input is not an integer.'],
  ['28\'4', { type: 'number' }, null, 'This is not a number.'], ['−3', { type: 'number' }, -3, ''],
  ['28,4', { isNumberOnly: true, isDecimalAllowed: true }, '28.4', ''],
  ['7 lb 8 oz', { type: 'number' }, null, 'This is not a number.', '7/8'],
  ['\u200bAda@sample.test', { type: 'email', lowercase: true }, 'ada@sample.test', '', 'ada@sample.test'],
])('"%s" in a field with %o is read as %s, and stays as it was written', async (typed, rules, value, message, shown = typed) => {
  const field = mount(FloatingInput<string | number>, { props: { label: 'Weight', modelValue: '', ...rules }, global })
  await field.get('input').setValue(typed)
  await field.get('input').trigger('blur')
  expect(field.emitted('update:modelValue')?.at(-1)).toEqual([value])
  expect(field.get('input').element.value).toBe(shown)
  expect(field.get('[id$=-message]').text()).toBe(message)
})

test('whoever looks at their password is not reported to have pressed its field', async () => {
  const trackEvent = vi.fn()
  Orvia.service('mixPanelService', () => ({ trackEvent }) as never)
  const password = h(FloatingInput<string>, { label: 'Password', type: 'password', modelValue: '', iconMixpanelEvent: 'Clicked Visibility' })
  const field = mount(() => withDirectives(password, [[mixpanelEvent, { name: 'Clicked Password' }]]), { global })
  await field.get('button').trigger('click')
  expect(field.get('input').attributes('type')).toBe('text')
  expect(trackEvent.mock.calls.map(([name]) => name as string)).toEqual(['Clicked Visibility'])
})

test.each([
  ['', 'Date is required.'],
  ['02/3', 'Invalid Date'],
  ['02/30/2020', 'Invalid Date'],
  ['12/31/2019', 'Date cannot be before 01/01/2020'],
  ['01/01/2021', 'Date cannot be after 12/31/2020'],
  ['5/14/2020', ''],
])('a date field says of "%s": %s', async (typed, message) => {
  const field = mount(DatePicker, {
    props: { required: true, datepickerOptions: { minDate: '2020-01-01', maxDate: '2020-12-31' } }, global,
  })
  await field.get('input').setValue(typed)
  await field.get('input').trigger('focusout')
  await flushPromises()
  expect(field.find('.field__message').exists() ? field.get('.field__message').text() : '').toBe(message)
})

test.each([['05142020', ''], ['5/1', '4/2020'], ['5-14', '-2020']])(
  'a date counts, of which "%s" is typed before its field is ready, and then "%s"', async (early, late) => {
    const field = mount(DatePicker, { global })
    const { element } = field.get('input')
    await field.get('input').setValue(early)
    await vi.dynamicImportSettled()
    await field.get('input').setValue(element.value + late)
    expect(element.value).toBe('05/14/2020')
    expect(moment(field.emitted('change')?.at(-1)?.[0] as moment.Moment).format('L')).toBe('05/14/2020')
  })

test('a date that was there before and is out of range says so', () => {
  const field = mount(DatePicker, { props: { modelValue: '2019-12-31', datepickerOptions: { minDate: '2020-01-01' } }, global })
  expect(field.text()).toContain('Date cannot be before 01/01/2020')
})

test('a day that is only confirmed in the calendar comes as a date, though the field was given a text', async () => {
  Orvia.service('modalService', () => ({ open: ({ resolve }: { resolve: { data: PickerData } }) =>
    ({ result: Promise.resolve(resolve.data.date) }) }) as never)
  const field = mount(DatePicker, { props: { modelValue: '2020-05-14' }, global })
  await field.get('button').trigger('click')
  await flushPromises()
  expect(moment.isMoment(field.emitted('change')![0]![0])).toBe(true)
})

test('a note that was there before and is too long says so', () => {
  const field = mount(FloatingTextarea<string>, { props: { label: 'Note', modelValue: 'Sore throat', maxLength: 5 }, global })
  expect(field.text()).toContain('The text entered exceeds the maximum length of 5')
})

test.each(['\t', '       '])('a pasted table keeps its empty corner "%s" and last cell, and the field the blank that was typed behind them', async (corner) => {
  const field = mount(FloatingTextarea<string>, {
    props: { 'label': 'Note', 'modelValue': '', 'onUpdate:modelValue': (modelValue) => field.setProps({ modelValue }) }, global,
  })
  await field.get('textarea').setValue(`\n${corner}Noon\tNight\nIron\t2\t `)
  expect(field.props('modelValue')).toBe(`${corner}Noon\tNight\nIron\t2\t`)
  expect(field.get('textarea').element.value).toMatch(/\t $/)
})

test.each([
  ['2055550142', '+12055550142', '(205) 555-0142', ''],
  ['205 555', '205555', '205 555', 'Invalid primary number.'],
])('a phone number that was there before, "%s", goes to the model as "%s"', async (modelValue, value, shown, message) => {
  const field = mount(FloatingInput<string>, { props: { label: 'Phone', modelValue, validatePhone: true }, global })
  await vi.dynamicImportSettled()
  expect(field.emitted('update:modelValue')).toEqual([[value]])
  expect(field.get('input').element.value).toBe(shown)
  expect(field.text()).toBe(`Phone${message}`)
})

test.each([['O', 'Your field is too short.'], ['', ''], ['Oh', '']])('a name that was there before, "%s", says at once: "%s"', (modelValue, message) => {
  const field = mount(FloatingInput<string>, { props: { label: 'Name', modelValue, minLength: 2, required: true }, global })
  expect(field.get('[id$=-message]').text()).toBe(message)
})

test.each([
  ['Ada@Sample.test. ', 'ada@sample.test', { lowercase: true }],
  ['35205. ', '35205', { autocomplete: 'postal-code' }],
  ['Marsh Jr. ', 'Marsh Jr.', { autocomplete: 'family-name' }],
  ['I have a cough. ', 'I have a cough.', {}],
])('"%s" goes out as "%s", but stays as typed until it is sent: phones write a word anew with each letter', async (typed, value, rules) => {
  const field = mount(FloatingInput<string>, { props: { label: 'Entry', modelValue: '', ...rules }, global })
  await field.get('input').setValue(typed)
  expect(field.get('input').element.value).toBe(typed)
  await field.get('input').trigger('keydown', { key: 'Enter' })
  expect(field.emitted('update:modelValue')).toEqual([[value]])
})

test('what was chosen shows, though its id came as a text and the list has numbers', () => {
  const options = [{ id: 1, name: 'Left arm' }, { id: 2, name: 'Right arm' }]
  const field = mount(FloatingSelect<typeof options[number], string>, {
    props: { label: 'Arm', options, modelValue: '2', valueKey: 'id', displayValue: 'name' }, global,
  })
  expect(field.get('[role=combobox]').text()).toBe('Right arm')
})

test.each([['1', 'Greenleaf, 318 Elm Street'], ['3', 'Harborview']])('of two with one name the field tells which is chosen', (modelValue, shown) => {
  const [elm, bay, lake] = ['318 Elm Street', '480 Bay Street', '800 Lakeshore Drive'].map((street) => [street])
  const options = [{ id: 1, name: 'Greenleaf', lines: elm }, { id: 2, name: 'Greenleaf', lines: bay }, { id: 3, name: 'Harborview', lines: lake }]
  const field = mount(FloatingSelect<typeof options[number], string>, {
    props: { label: 'Pharmacy', options, modelValue, valueKey: 'id', displayValue: 'name', linesValue: 'lines' }, global,
  })
  expect(field.get('[role=combobox]').text()).toBe(shown)
})

test('a list that is closed by its own field counts as opened once', async () => {
  const field = mount(FloatingSelect<string, string>, {
    props: { label: 'Status', options: ['Married', 'Single'], modelValue: '' }, global,
  })
  const control = field.get('[role=combobox]')
  await control.trigger('click')
  await control.trigger('click')
  expect(field.emitted('click')).toHaveLength(1)
})

test('a list that is closed by a tap on another field leaves the focus there', async () => {
  const next = document.body.appendChild(document.createElement('input'))
  const field = mount(FloatingSelect<string, string>, {
    props: { label: 'Status', options: ['Married', 'Single'], modelValue: '' }, global, attachTo: document.body,
  })
  await field.get('[role=combobox]').trigger('click')
  await vi.waitFor(() => expect(document.querySelector('[role=option]')).not.toBeNull(), { timeout: 5_000 })
  next.focus()
  await vi.waitFor(() => expect(field.emitted('blur')).toHaveLength(1))
  expect(document.activeElement).toBe(next)
})

test('whoever picks what was chosen already changes nothing, and the list closes', async () => {
  const field = mount(FloatingSelect<string, string>, {
    props: { label: 'Status', options: ['Married', 'Single'], modelValue: 'Single' }, global, attachTo: document.body,
  })
  const pick = async (text: string) => {
    await field.get('[role=combobox]').trigger('click')
    const option = () => [...document.querySelectorAll<HTMLElement>('[role=option]')].find(({ textContent }) => textContent === text)
    await vi.waitFor(() => expect(option()).toBeDefined(), { timeout: 5_000 })
    option()!.click()
    await vi.waitFor(() => expect(field.get('[role=combobox]').attributes('aria-expanded')).toBe('false'))
  }
  await pick('Single')
  expect(field.emitted('change')).toBeUndefined()
  await pick('Married')
  expect(field.emitted('change')).toEqual([['Married']])
})

test('the phone\'s own picker goes back with a screen that keeps to its choice, so that "Other" can be chosen again', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Android')
  const choose = vi.fn()
  const field = mount(FloatingSelect<string, string>, {
    props: { label: 'Pharmacy', modelValue: 'None', options: ['Other', 'None'], 'onUpdate:modelValue': choose }, global,
  })
  await field.get('select').setValue('0')
  await flushPromises()
  expect(choose).toHaveBeenCalledWith('Other')
  expect(field.get('select').element.value).toBe('1')
})
