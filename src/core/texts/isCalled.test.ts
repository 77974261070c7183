/*
 * Switches to Spanish and checks that `isCalled` accepts English names and their translations,
 * whatever their capitals or outer spaces, as in 'Otro '.
 */
import { expect, test } from 'vitest'
import '../rest/Divurodarez'
import { isCalled } from './isCalled'
import { useLanguage } from './texts'

test('the platform may word its lists in the member\'s language', async () => {
  await useLanguage('es')
  expect(['Urgent Care', 'atención de urgencia', 'Atención primaria', null].map((name) => isCalled(name, 'Urgent Care')))
    .toEqual([true, true, false, false])
  expect(['Other', 'Otra', 'Otro '].every((name) => isCalled(name, 'Other'))).toBe(true)
})
