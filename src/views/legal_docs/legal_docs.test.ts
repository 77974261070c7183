// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, expect, test, vi } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { webPortal } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { provideFiles, runController } from '@/core/screens'
import spanish from '@/core/texts/es-term.json'
import { translate, useLanguage } from '@/core/texts/texts'
import { behaviours } from '@/shared/behaviours'
import '@/services'
import '@/shared/commonUtils/later'
import { ageInWords } from '@/shared/legal_document/ageInWords'
import { isYetToCome, legalDocCtrl } from '@/shared/legal_document/legalDocCtrl'
import { documents } from './documents'
import LegalContent from './legal_content.vue'

/**
 * The source of the documents as plain strings, so that tests can search all editions without
 * rendering them.
 */
const files = import.meta.glob<string>('./*/*.{vue,ts}', { query: '?raw', import: 'default', eager: true })
/**
 * The same templates as functions that import them when called. provideFiles below hands them to
 * the screens.
 */
const views = import.meta.glob<never>('./*/*.vue')
/**
 * Takes the edition's own key or else the default, and turns its URL into a key of `files`:
 * 'views/legal_docs/a/b' becomes './a/b.vue'. The result is undefined if the document has neither
 * key, as type 3 for an unlisted edition.
 */
const templateOf = (type: number, edition: string) => {
  const { templates } = documents[type]!
  const key = templates[edition] ?? templates.default
  return key && files[`${OV_CONSTANTS.templateUrls[key].replace('views/legal_docs', '.')}.vue`]
}
/**
 * The order has to follow the document types, since a type finds its shared text at index type -
 * 1.
 */
const SHARED = ['terms_of_service', 'privacy_policy', 'cookie_policy'].map((name) => files[`./common/${name}.vue`]!)
/**
 * Translates the state named in a link into the document type.
 */
const TYPES: Record<string, number> = { terms_conditions: 1, privacy_policy: 2, cookies_policy: 3 }

// Lets the controller and the view run without the platform. 'Circle' comes back in a test below,
// which expects it in the rendered text.
beforeAll(() => {
  const areas = { template: (path: string) => views[path.replace('views/legal_docs', '.') + '.vue'], controller: () => undefined }
  provideFiles(areas)
  vi.spyOn(Orvia.services.dynamicSettingsService, 'anonymousDynamicSettings').mockResolvedValue({} as never)
  vi.spyOn(Orvia.services.kinfoldService, 'getKinfoldTerm').mockResolvedValue('Circle')
  vi.spyOn(Orvia.services.kinfoldService, 'getAgeOfConsent').mockResolvedValue(16)
})

test('every text has its Spanish', () => {
  // Collects the values of the listed attributes, and the single-quoted strings that follow `const
  // own =` or open a line indented by two spaces, as in changes.ts. A bound attribute like
  // :text="text" matches as well but holds an expression, so values that begin with such a word
  // are dropped.
  const texts = Object.values(files).flatMap((file) =>
    [...file.matchAll(/\b(?:text|heading|short|effective|published)="([^"]+)"|^(?:const own =| ) '([^']+)'/gm)])
    .map(([, first, second]) => (first ?? second)!).filter((text) => !/^(text|effective|published)\b/.test(text))
  // Without this the test would also pass if the pattern stopped matching anything.
  expect(texts.length).toBeGreaterThan(100)
  expect(texts.filter((text) => !(text in spanish))).toEqual([])
})

test('every link to a section finds it, whatever the edition', () => {
  // Group 1 is the state and group 2 the section's id. What remains after the filter are links
  // without a target, listed with their file.
  const missing = Object.entries(files).flatMap(([path, file]) => [...file.matchAll(/\[\[(\w*)#([\w-]+)\]\]/g)]
    .filter(([, state, id]) => {
      // A link without a state, such as [[#your-choices]], points into its own file.
      if (!state) return !file.includes(`id="${id}"`)
      const type = TYPES[state]!
      const [, folder] = path.split('/')
      // The folder serves as the edition's key, except for Brookhale, whose key differs. Files in
      // `common` match no edition and so are checked against the default template.
      const edition = folder === 'brookhale' ? 'bh_employee' : folder!
      // The section may be in the edition's own template or in the shared text, so one of the two
      // is enough.
      return ![templateOf(type, edition), SHARED[type - 1]].some((target) => target?.includes(`id="${id}"`))
    }).map(([link]) => `${path}: ${link}`))
  expect(missing).toEqual([])
})

// These ids are linked from letters, so renaming a section in a document breaks links that can't
// be changed any more. Each row lists them separated by spaces.
test.each([
  ['orvia', 1, 'data-and-service-connections connected-health-apps-and-devices employees-and-dependents proxy-access-accounts'],
  ['bh_employee', 1, 'medical-record-connections proxy-access-accounts opting-out'],
  ['ambrell', 1, 'data-connections service-connections'],
  ['orvia', 2, 'data-retention-account-changes closing-your-account additional-privacy-notices'],
  ['pendra', 2, 'closing-your-account how-the-services-use-data'],
  ['velmont', 2, 'special-note-minors deletion-request'],
  ['ambrell', 2, 'closing-your-account how-ambrell-uses-data'],
])('letters find their sections in the documents of %s (%i)', async (appPortal, type, sections) => {
  const { shown } = await show({ appPortal }, type)
  const ids = shown.findAll('[id]').map(({ element }) => element.id)
  expect(sections.split(' ').filter((id) => !ids.includes(id))).toEqual([])
  // indexOf finds the first place of an id, so only repetitions stay: of a, b, a the last one.
  // With a repeated id a link could lead to the wrong section.
  expect(ids.filter((id, place) => ids.indexOf(id) !== place), 'two sections of one name').toEqual([])
})

test.each([[17, 'en', 'seventeen'], [17, 'es', 'de diecisiete'], [25, 'en', '']])('an age of %i in words (%s): "%s"', (age, language, words) => {
  expect(ageInWords(age, language)).toBe(words)
})

test.each([
  ['no date', undefined, false], ['the day after tomorrow', 2, true], ['tomorrow', 1, false], ['yesterday', -1, false],
])('the previous version shows first until the last day: %s', (_, days, isOld) => {
  // Months count from 0, so this is noon on 15 June 2026. A row with 2 gives 2026-06-17, which is
  // yet to come, while 1 gives 2026-06-16, which no longer is.
  vi.useFakeTimers({ now: new Date(2026, 5, 15, 12) })
  const date = days && `2026-06-${15 + days}`
  expect(isYetToCome(date || undefined)).toBe(isOld)
  vi.useRealTimers()
})

/**
 * Runs the controller and mounts the view on it, as a screen would. The language is set anew
 * because it outlasts a test. The template arrives by dynamic import, so its loading has to settle
 * before the text can be read.
 */
async function show(inputs = {}, type = 1) {
  await useLanguage('en')
  const { vm } = runController(legalDocCtrl, { params: {}, ...inputs })
  const shown = mount(LegalContent, {
    props: { type, vm: vm as legalDocCtrl }, global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  await vi.dynamicImportSettled()
  await flushPromises()
  return { shown, vm: vm as legalDocCtrl }
}

test('a document names its edition, changes language in place and shows its previous version', async () => {
  const { shown, vm } = await show()
  expect(shown.text()).toContain('which runs Orvia')
  expect(shown.text()).toContain('With Circle you can')
  expect(shown.find('#connected-health-apps-and-devices').exists()).toBe(true)

  // Switches document type 1 to its previous version, which doesn't have this section yet.
  vm.togglePrivacyPolicyToS(1)
  await flushPromises()
  expect(shown.find('#connected-health-apps-and-devices').exists()).toBe(false)

  await vm.changeLanguage('es', 1)
  await flushPromises()
  expect(shown.text()).toContain('Sobre estos términos')
  expect(Orvia.rootScope.currentLangCode, 'the member\'s own language stays').not.toBe('es-term')
})

// The date is far in the future, so the previous version shows by default. On documents_update the
// new one has to show, because that is the text the member accepts.
test('before its day the new version shows only where members are asked to accept it', async () => {
  Orvia.rootScope.newTOSEffectiveDate = '2999-01-31'
  const { current } = router.globals
  expect((await show()).vm.isOld[1]).toBe(true)
  router.globals.current = { name: 'documents_update' }
  expect((await show()).vm.isOld[1]).toBe(false)
  // The router and rootScope are shared by all tests here, so both values are put back.
  router.globals.current = current
  Orvia.rootScope.newTOSEffectiveDate = undefined
})

test('one edition can show the documents of another', async () => {
  const { shown, vm } = await show({ appPortal: 'pendra' })
  expect(shown.text()).toContain('Health Sharing Is Not Insurance')
  expect(shown.text()).toContain('202-555-0103')
  // Changing the edition on the living controller loads another template, so the import has to
  // settle again.
  vm.appPortal = 'orvia'
  await vi.dynamicImportSettled()
  await flushPromises()
  expect(shown.text()).toContain('If Your Employer Offers Orvia')
})

// In a dialog the controller opens the document anew through commonUtils instead of changing it in
// place. Edition and content key have to be passed along, or the dialog would show another
// document.
test('in a dialog the other language shows the same document, and mails it', async () => {
  const open = vi.spyOn(Orvia.services.commonUtils, 'showTermsAndConditions').mockReturnValue()
  const { vm } = await show({ isInModal: true, appPortal: 'pendra', contentKeyOverride: 'terms_of_pendra' })
  await vm.changeLanguage('es', 1)
  expect(open).toHaveBeenCalledExactlyOnceWith(
    true, false, false, 'pendra', undefined, undefined, 'terms_of_pendra', undefined, undefined)

  const closed = runController(legalDocCtrl, { params: {}, isInModal: true })
  const change = (closed.vm as legalDocCtrl).changeLanguage('es', 1)
  // Stops the controller's scope, as closing the dialog does, while the language is still loading.
  // No new dialog may open after that, so the count stays at one.
  closed.scope.stop()
  await change
  expect(open, 'a language that comes too late').toHaveBeenCalledOnce()
})

test('within another screen a link to a document opens beside it, elsewhere it leads there', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const go = vi.spyOn(router.stateService, 'go').mockResolvedValue(undefined as never)
  vi.spyOn(router.stateService, 'href').mockReturnValue('#/privacy-policy/')

  ;(await show({ isInModal: true })).vm.gotoPage('privacy_policy', 'your-choices')
  expect(open).toHaveBeenCalledWith('#/privacy-policy/', '_blank')
  // In the mobile app the link needs the web portal's full address and the target '_system', where
  // a browser gets the relative one and '_blank'.
  Orvia.rootScope.IS_MOBILE = true
  ;(await show({ isInModal: true })).vm.gotoPage('privacy_policy')
  expect(open).toHaveBeenLastCalledWith(`${webPortal}/#/privacy-policy/`, '_system')
  Orvia.rootScope.IS_MOBILE = false
  // Neither dialog may navigate, as that would take the member away from the screen below.
  expect(go).not.toHaveBeenCalled()

  ;(await show({ params: { documentType: 1 } })).vm.gotoPage('privacy_policy', 'your-choices')
  expect(go).toHaveBeenCalledWith('privacy_policy', expect.objectContaining({ scrollToTarget: 'your-choices' }), expect.anything())
})

// The last column says whether the support link is active. The sentence around it has to stay
// readable in either case, which the second expectation checks.
test.each([
  ['in a dialog over the registration', { isInModal: true }, 'onboarding', false], ['in a dialog for members', { isInModal: true }, 'privacy_security', true],
  ['among what has to be accepted', {}, 'documents_update', false], ['on its own page', { params: { documentType: 1 } }, 'terms_conditions', true],
])('%s a document leads to other pages only where nothing is lost by it', async (_, inputs, name, leads) => {
  // Always set a session: members who register have one, too, when they accept the last documents.
  Orvia.services.appStorage.set('auth_token', 'x')
  Orvia.rootScope.latestStateParams = { toState: { name }, toParams: {} } as never
  const { shown } = await show(inputs)
  expect(shown.find('[data-action="support"]').exists()).toBe(leads)
  expect(shown.text()).toContain('our support page helps you')
  Orvia.services.appStorage.remove('auth_token')
  Orvia.rootScope.latestStateParams = undefined
})

// Neither a dialog nor a page of its own: the document is part of a screen that already contains
// the section, so gotoPage scrolls to it. The spy is cleared to keep earlier calls out of the
// count.
test('a takeaway leads to its section in the text below it, not to another version beside it', async () => {
  const open = vi.spyOn(window, 'open').mockClear()
  // jsdom has no scrollIntoView, so the element brings its own, which also counts the calls.
  const section = Object.assign(document.createElement('section'), { id: 'your-choices', scrollIntoView: vi.fn() })
  document.body.append(section)
  ;(await show()).vm.gotoPage('privacy_policy', 'your-choices')
  expect([section.scrollIntoView.mock.calls.length, open.mock.calls.length]).toEqual([1, 0])
  section.remove()
})

test('a section is found in the dialog, though the page below it shows the same document', async () => {
  const sections = [1, 2].map(() => Object.assign(document.createElement('section'), { id: 'your-choices', scrollIntoView: vi.fn() }))
  document.body.append(...sections)
  ;(await show({ isInModal: true })).vm.gotoSection('your-choices')
  // Both sections have the same id, and the later one in the page has to win, since a dialog comes
  // after the screen it covers.
  expect(sections.map((one) => one.scrollIntoView.mock.calls.length)).toEqual([0, 1])
  for (const one of sections) one.remove()
})
