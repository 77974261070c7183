// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { configConstant, webPortal } from '@/core/environment'
import { markup, translateMarkup } from '@/core/texts/markup'
import { plainText } from '@/core/texts/plainText'
import '@/services'
import '@/shared/commonUtils/later'
import '@/shared/filters/texts'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { actions } from './actions'
import SafeMarkup from './safe_markup.vue'
import { withLines } from './withLines'

const reported = vi.fn()
beforeEach(() => {
  reported.mockClear()
  vi.spyOn(console, 'error').mockImplementation((_, extras) => reported(extras))
})

async function show(html: string | ReturnType<typeof translateMarkup>) {
  const shown = mount(SafeMarkup, { props: { html } })
  await vi.dynamicImportSettled()
  await flushPromises()
  return shown
}

test.each([
  ['script in an address', '<a href="java\tscript:alert(1)">x</a>', /^<a>x<\/a>$/],
  ['a handler', '<b onclick="alert(1)">x</b>', /^<b>x<\/b>$/],
  ['a script', 'Hi <script>alert(1)</script>there', /^Hi there$/],
  ['a style that covers the page', '<b style="position:fixed">x</b>', /^<b>x<\/b>$/],
  ['the look of a dialog', '<a class="modal" href="https://a.example/">x</a>', /^<a href="https:\/\/a.example\/" target="_blank" rel="[a-z ]+">x<\/a>$/],
  ['a form', '<form>Your password: <input type="password"><button>Send</button></form>', /^Your password: Send$/],
  ['a picture that runs script', '<img src="x" onerror="alert(1)">', /^<img src="x" loading="lazy" alt="">$/],
  ['the web, in a new window', '<a href="https://a.example/">x</a>', /target="_blank" rel="noopener noreferrer"/],
  ['a telephone, in place', '<a href="tel:911" target="_blank">x</a>', /href="tel:911" target="_self"/],
  ['a screen of the app', '<a href="/#/labs/?a=1">x</a>', /href="#\/labs\/\?a=1" data-action="path"/],
  ['addresses without their beginning', '<a href="www.a.example/b">1</a><a href="//a.example">2</a><a href="a.example/b">3</a><a href="a@b.example">4</a><a href="(205) 555-0134">5</a><a href="">6</a>',
    /"https:\/\/www.a.example\/b".*"https:\/\/a.example".*"https:\/\/a.example\/b".*"mailto:a@b.example".*"tel:\(205\) 555-0134".*<a id="[^"]+">6</],
  ['a map with a link', '<map name="m"><area href="https://a.example/"><area href="/labs/"></map>',
    /^<map name="user-content-m"><area href="https:\/\/a.example\/" target="_blank" rel="noopener noreferrer"[^>]*><area href="#\/labs\/" data-action="path"[^>]*><\/map>$/],
  ['words with signs', 'A < B & C', /^A &lt; B &amp; C$/],
  ['an address with a name that is also a sign', 'join?id=5&region=us &reg;', /^join\?id=5&amp;region=us ®$/],
  ['a sign before a word', 'Viral load <LOD. Repeat the <b>test</b>.', /^Viral load &lt;LOD. Repeat the <b>test<\/b>.$/],
  ['a tag that is none', 'Ratio <low> and <b', /^Ratio &lt;low&gt; and &lt;b$/],
  ['tags of other programs', '<o:p>pH</o:p> <paragraph>is low</paragraph><list listType="ordered"><item>Eat</item></list>', /^pH <div>is low<\/div><ol><li>Eat<\/li><\/ol>$/],
  ['what a style has struck', '<span style="text-decoration:line-through">Take 2</span> Take 1', /^<span><s>Take 2<\/s><\/span> Take 1$/],
  ['what a class has struck', '<style>span.s1 { text-decoration: line-through }</style><table><tr class="s1"><td>2</td></tr></table>', /<td><s>2<\/s><\/td>/],
  ['raised, hidden and white words', '10<i style="vertical-align:super">9</i><i style="display:none">x</i><font color="white">Stop</font>',
    /^10<i><sup>9<\/sup><\/i><i hidden="">x<\/i><font>Stop<\/font>$/],
  ['a bold tag whose style is not bold', '<b style="color:blue;font-weight:normal">a</b>', /^<b style="font-weight: normal;">a<\/b>$/],
  ['a video of another site', '<iframe src="https://a.example/v" title="How to inject"></iframe>', /^<a href="https:\/\/a.example\/v" [^>]+>How to inject<\/a>$/],
  ['names that could take the place of a script\'s own', '<i id="dataLayer" aria-labelledby="a b">x</i><img name="config" src="x">',
    /aria-labelledby="user-content-a user-content-b">x<\/i><img src="x" name="user-content-config"/],
  ['lines with different numbers of tabs, which may be no columns', 'Drug\t\tNoon\tNight\nMetformin\t1\t2', /^Drug\t\tNoon\tNight\nMetformin\t1\t2$/],
  ['tabs typed by hand, until 1 stood below "Breakfast"', 'Drug\t\tBreakfast\tNoon\nMetformin\t1\t\t2', /^Drug\t\tBreakfast\tNoon\nMetformin\t1\t\t2$/],
  ['rows below one that has lost its last tab', 'Drug\tNoon\tNight\nIron\t1\nZinc\t1\t2\nLantus\t\t18', /^Drug\tNoon\tNight\nIron\t1\nZinc\t1\t2\nLantus\t\t18$/],
  ['a name that reaches below "Noon"', 'Drug   Noon   Night\nIron   1      2\nVitamin D3    18', /<td>2<\/td><\/tr><\/tbody><\/table><p>Vitamin D3 +18<\/p>$/],
  ['a dose that was typed for the night, but is nearer to noon', 'Drug                Noon   Night\nHydrochlorothiazide    1', /^Drug +Noon +Night\nHydrochlorothiazide +1$/],
  ['columns of a plain text', 'Drug        Noon   Night\nMetformin          2\n<3 left', /<td>Night<\/td><\/tr><tr><td>Metformin<\/td><td><i data-unseen="">blank<\/i><\/td><td>2<\/td>.*&lt;3 left$/],
  ['columns with a title, an empty row, a note, an empty line, new names and a last row without its last tabs',
    'Now\t\t\nDrug\tNoon\tNight\nIron\t\t\n(2 h before meals)\n\nIron\t12 PM\t8 PM\nZinc\tnone\t18\nZinc\t1\n\nCall us.\nFax:\t555',
    /^Now<table>.*>Drug<\/td><td>Noon<\/td>.*<td colspan="3"><p data-note="">\(2 h.*<p data-note=""><br><\/p><\/td>.*<td>8 PM<\/td><\/tr><tr><td>Zinc<\/td><td>none<\/td><td>18<\/td><\/tr><\/tbody><\/table><p>Zinc\t1<br><br>Call us.<br>Fax:\t555<\/p>$/],
  ['columns of blanks with a note, and one below "18"', 'Drug        Dawn   Noon   Night\nIron        1             2\n(with food)\nLantus      2             18\n                          units',
    /<td colspan="4"><p data-note="">\(with food\)<\/p><\/td><\/tr><tr><td>Lantus<\/td><td>2<\/td><td>.*<\/td><td>18<\/td><\/tr><tr>.*<td>units<\/td>/],
  ['columns above a signature with tabs', 'Drug\tNoon\tNight\nIron\t\t18\nDr. Lee\t\nClinic\t', /<td>18<\/td><\/tr><\/tbody><\/table>Dr. Lee\t<br>Clinic\t?$/],
  ['names that change in columns of blanks', 'Drug name  Noon  Night\nIron       1     2\nDrug name  Dawn  Evening\nZinc             18\nVitamin D  4', /<td>Noon<\/td>.*<td>Evening<\/td>.*<td>18<\/td>.*<td>4<\/td>/],
  ['18 that was typed for noon, above tabs beyond the last name', 'Medication\tNoon\tNight\nIron\t\t18\nZinc\t\t1\t2\nIron\t\t1\t2', /^Medication\tNoon\tNight\nIron\t\t18\n/],
  ['columns whose lines end with tags', 'Drug\tNoon\tNight<br />\nIron\t\t2<br />\nCall us.', /^<table>.*<td>Night<\/td><\/tr><tr><td>Iron<\/td>.*<td>2<\/td><\/tr><\/tbody><\/table>Call us.$/],
  ['a row of tabs below columns of blanks, where 18 was typed for noon', 'Drug            Noon    Night\nLantus\t\t18', /^Drug +Noon +Night\nLantus\t\t18$/],
  ['two tables of different columns', 'Drug\tNoon\tNight\nIron\t1\t2\nLabs:\nTest\tMay\tJune\tJuly\nA1C\t6\t\t7', /<\/table>Labs:<table>.*<td>6<\/td><td>.*<\/td><td>7<\/td>/],
  ['a page that a table arranges, and a cell with a picture', '<table><tr><td></td><td><table><tr><td><img src="x"></td><td>1</td></tr></table></td></tr></table>', /^((?!data-unseen).)*$/],
  ['columns whose names have an empty one between them, and a long address', '\tDawn\t\tNight\t\nDay\tBP\tPulse\tBP\tPulse\n1/2\tada@clinic.example\t\t141\t88',
    /<td>ada@<wbr>clinic.<wbr>example<\/td>.*<td>141<\/td><td>88<\/td>/],
  ['an address in columns', 'Name\t\tAda\nStreet\t\t5 Elm', /^Name\t\tAda\nStreet\t\t5 Elm$/],
  ['an address in columns that is set in', '    Name     Ada\n    Street   5 Elm', /^Name +Ada\n +Street +5 Elm$/],
  ['words in brackets that are also names of tags', 'Dear <title> Lee, choose <Select a time>, and <b>do not</b> stop.', /^Dear &lt;title&gt; Lee, choose &lt;Select a time&gt;, and <b>do not<\/b> stop.$/],
  ['signs of "Wingdings", and words in dark orange and grey', '<b style="color:var(--gray-700)">b</b><font face="Wingdings">\uF06C\uF020</font>1 <font face="Wingdings">\uF036</font>5 <i style="color:#C45911">a</i>', /^<b>b<\/b><font>● <\/font>1 <font>\uF036<\/font>5 <i>a<\/i>$/],
  ['letters that are signs in their font', '<span style=\'font-family:Symbol;mso-char-type:symbol\'><b>m</b></span>g <font face="Wingdings, serif">þ<i style="font-family:Arial">m</i></font> <font face="Symbol">&#61619;</font><style>.f7 { color: black; font-family: Symbol, serif }</style><i class="f7">&#61617;m</i>',
    /^<span><b>µ<\/b><\/span>g <font>☑<i>m<\/i><\/font> <font>≥<\/font><i>±µ<\/i>$/],
  ['letters of other fonts, and words that were typed in one for signs', '<font face="Segoe UI Symbol">m</font><font face="Wingdings 2">o</font><font face="Symbol">5 mg</font>', /^<font>m<\/font><font>o<\/font><font>5 mg<\/font>$/],
  ['fields of a form', '<label><input type="checkbox" checked>A</label><input type="radio">B<select><option>C<option selected>D</select><input value="7.5"><input type="hidden" value="E"><select hidden><option>F</select><b style="color:red"><textarea>G</textarea></b>',
    /^ ☑ A ☐ B D  7.5 <b><mark data-color="red"> G <\/mark><\/b>$/],
  ['words in red, and others within them', '<style>.s1 { color: #c00 }</style><font color="#ff0000">Iron<i style="color:black">, not</i></font> <b style="color:green">Zinc</b><i class="s1">!</i>',
    /^<font><mark data-color="red">Iron<\/mark><i>, not<\/i><\/font> <b>Zinc<\/b><i><mark data-color="red">!<\/mark><\/i>$/],
  ['captions and cells without their table', '<item><caption>Day 1</caption>2 tablets</item><td>Iron 2</td><td>1</td>',
    /^<li><div>Day 1<\/div>2 tablets<\/li><div>Iron 2<\/div><div>1<\/div>$/],
  ['steps with letters', '<ol type="A"></ol><ol style="list-style-type: lower-alpha"></ol><ul style=\'list-style-type: "alpha"\'></ul>', /^<ol type="A"><\/ol><ol style="list-style-type: lower-alpha;"><\/ol><ul><\/ul>$/],
  ['a tag that is not closed before the next one', 'pH <a bit <i title="1 > 0">low</i>', /^pH &lt;a bit <i title="1 (>|&gt;) 0">low<\/i>$/],
  ['a drawing, a formula and a comment', 'x<svg><path d="M0"/></svg><math><mi>a</mi></math><!-- <b> > -->y', /^xy$/],
])('%s', async (_, html, result) => {
  const shown = await show(html)
  expect(shown.element.innerHTML.replace(/ id="[^"]*"/, '')).toMatch(result)
})

test('attacks by fields of a form are reported, answers in them are not', async () => {
  await show('<form><input type="checkbox" checked>Pregnant<select name="pain"><option value="7" selected>Strong</select></form>')
  expect(reported).not.toHaveBeenCalled()
  for (const field of ['<input value="7" onfocus="alert(1)" autofocus>', '<select><option onclick="alert(1)">7</select>']) {
    await show(field)
    expect(reported).toHaveBeenLastCalledWith({ XSS_DATA: [expect.stringContaining('alert(1)')] })
    reported.mockClear()
  }
})

test.each([
  ['<p>Walk.</p>\n<p>Run<br>far.</p>', 'Walk. Run far.'],
  ['Mon &amp; Wed: 1\nSun: 2', 'Mon & Wed: 1\nSun: 2'],
  ['Take 10<div>20 at night</div>', 'Take 10 20 at night'],
  ['<item>Aspirin 81</item><item>5 units</item>', 'Aspirin 81 5 units'],
  ['Take 10<del>5</del> mg<i style="DISPLAY: none">!</i>', 'Take 10 mg'],
  ['Below 10<sup>9</sup>/L', 'Below 10⁹/L'],
  ['<td>1</td><td>2</td><center>3</center>', '1 2 3'],
  ['<item><caption>Day 1</caption>2 tablets</item>', 'Day 1 2 tablets'],
  ['<font face="Symbol">m</font>g<input type="checkbox">No', 'µg ☐ No'],
])('the bare words of a text mean what the text does: %s', (html, words) => {
  expect(plainText(html)).toBe(words)
})

test('a preview is one line, and no number ends early', () => {
  const shown = mount(SafeMarkup, { props: { html: '\nTake\n\n10.5 mg', truncate: 7 } })
  expect(shown.text()).toBe('Take ...')
})

test.each([
  ['<b>Insulin: 10</b>\n<b>20</b> at night', '<b>Insulin: 10</b><br><b>20</b> at night'],
  ['<p>Bring\nyour card.</p>\n<ul>\n<li>ID</li></ul>\nBy bus', '<p>Bring<br>your card.</p><ul><li>ID</li></ul>By bus'],
  ['<img\nsrc="a">', '<img\nsrc="a">'],
  ['<pre>\n    AM  PM\nIron 1</pre>', '<pre>    AM  PM<br>Iron 1</pre>'],
])('typed lines beside tags: %s', (text, html) => {
  expect(withLines(text)).toBe(html)
})

test('"Please refresh" asks before it takes along what is typed beside it', async () => {
  const reload = vi.spyOn(router.stateService, 'reload').mockResolvedValue(undefined as never)
  const ask = vi.spyOn(Orvia.services.commonUtils, 'openNavigationModal').mockReturnValue({ result: Promise.resolve() } as never)
  ask.mockImplementationOnce(() => ({ result: Promise.reject(new Error()) }) as never)
  const form = effectScope()
  form.run(() => askToLeave(() => true))
  const shown = await show(translateMarkup('[[aTag]]Please refresh[[aTagEnd]].'))
  for (const times of [0, 1]) {
    await shown.get('#refresh').trigger('click')
    await flushPromises()
    expect(reload).toHaveBeenCalledTimes(times)
  }
  form.stop()
})

test('links do what they are named for, and a screen hears of its own', async () => {
  const reload = vi.spyOn(actions, 'reload').mockImplementation(() => {})
  const shown = await show(translateMarkup('[[aTag]]Please refresh[[aTagEnd]] or write to [[email]].', { name: 'x' }))
  await shown.get('#refresh').trigger('click')
  expect(reload).toHaveBeenCalledOnce()
  expect(shown.get('[href^=mailto]').text()).toContain('@')

  await shown.setProps({ html: markup`<b class="number">$1,862</b>` })
  expect(shown.find('.number').exists()).toBe(true)
  await shown.setProps({ html: '<a data-action="terms">Terms</a>' })
  await shown.get('a').trigger('click')
  expect(shown.emitted('action')).toEqual([['terms']])
})

// "title" is also a name in the browser's own `document`.
test.each(['side effects', 'title'])('a link to another place of the text leads there: %s', async (place) => {
  const scrolled = vi.fn()
  Element.prototype.scrollIntoView = scrolled
  const shown = mount(SafeMarkup, { props: { html: `<a href="#${encodeURI(place)}">x</a><h2 id="${place}">y</h2>` }, attachTo: document.body })
  await flushPromises()
  const before = location.href
  await shown.get('a').trigger('click')
  expect(scrolled.mock.contexts).toEqual([shown.get('h2').element])
  expect([document.activeElement, location.href]).toEqual([shown.get('h2').element, before])
})

test('the phone app opens a link to its own full address itself', async () => {
  Object.assign(configConstant, { IS_MOBILE: 'yes' })
  const shown = await show(`<a href="${webPortal}/#/labs/">x</a>`)
  Object.assign(configConstant, { IS_MOBILE: '' })
  expect(shown.get('a').attributes('href')).toBe('#/labs/')
})

test('views from outside packages get the links of a text ready to follow', () => {
  const { modifyDescription } = Orvia.services.commonUtils
  expect(modifyDescription('<a href="/#/labs/?a=1">x</a>')).toMatch(/href="#\/labs\/\?a=1&amp;params=[^"]+"/)
  expect(modifyDescription('<a href="tel:911">x</a><a href="https://a.example/">y</a>'))
    .toMatch(/href="tel:911"[^>]* target="_self".*href="https:\/\/a.example\/"[^>]* target="_blank"/)
  expect(modifyDescription('')).toBe('')
})

test('a name loses its markup, and what was in it is reported', () => {
  const { sanitizeInput } = Orvia.services.commonUtils
  for (const name of ['Ada <3 Bo', 'Ada <ada@sample.test>']) expect(sanitizeInput(name)).toBe(name)
  expect(reported).not.toHaveBeenCalled()
  expect(sanitizeInput('Ada<script>alert(1)</script>')).toBe('Ada')
  expect(reported).toHaveBeenCalledWith({ XSS_DATA: ['alert(1)'] })
  expect(sanitizeInput('<b>Ada</b>&lt;img src=x onerror=alert(1)&gt;')).toBe('Ada')
  expect(sanitizeInput('Ada <x onfocus=alert(1) autofocus tabindex=0>')).toBe('Ada ')
})
