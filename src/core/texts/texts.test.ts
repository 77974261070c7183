import { expect, test } from 'vitest'
import { Orvia } from '../orvia'
import '../rest/Divurodarez'
import { markup, translateMarkup } from './markup'
import moment from './moment'
import { getCurrentOrProposedLanguage, translate, useLanguage } from './texts'

test.each([
  ['a name', 'Hello [[name]]!', { name: 'Ada' }, 'Hello Ada!'],
  ['blanks within', 'Hello [[ name ]]!', { name: 'Ada' }, 'Hello Ada!'],
  ['no value', 'Hello [[name]]!', {}, 'Hello !'],
  ['a record without its text', null as never, {}, ''],
  ['text that looks like code', '{{1+1}} $t(x) [[count]]', { count: 1 }, '{{1+1}} $t(x) 1'],
  ['a value that looks like a placeholder', '[[a]] [[b]]', { a: '[[b]] $&', b: '{{b}}' }, '[[b]] $& {{b}}'],
])('placeholders: %s', (_, text, values, result) => expect(translate(text, values)).toBe(result))

test('in markup only what the app has built stays markup', () => {
  const aTag = markup`<a href="${'/x?a="b"'}">`
  expect(translateMarkup('[[aTag]] See [[name]] [[aTagEnd]].', { aTag, aTagEnd: markup`</a>`, name: '<b>Ada</b>' }).html)
    .toBe('<a href="/x?a=&quot;b&quot;"> See &lt;b&gt;Ada&lt;/b&gt;</a>.')
})

test('texts, dates and requests follow the language, and the later of two choices wins', async () => {
  await Promise.all([useLanguage('es'), useLanguage('en')])
  expect(moment('2026-12-21').format('dddd')).toBe('Monday')

  const late = useLanguage('en-velmont')
  const switching = useLanguage('es-term')
  expect(getCurrentOrProposedLanguage()).toBe('es-term')
  await Promise.all([late, switching])
  expect(moment('2026-12-21').format('dddd')).toBe('lunes')
  expect(Orvia.services.Divurodarez.headers['Accept-Language']).toBe('es-term')
  expect(localStorage.getItem('NG_TRANSLATE_LANG_KEY')).toBe('es-term')

  await useLanguage('en-velmont')
  expect(translate('marketplace'), 'a variant falls back on its language').toBe('Marketplace')
  await expect(useLanguage('zh-term'), 'a link asks for one that there is not').rejects.toThrow()
  expect(getCurrentOrProposedLanguage()).toBe('en-velmont')
})
