/*
 * Takes language changes through services, texts and storage and checks what each leaves behind.
 * Every test begins with empty storage and a new language start, which gives English. One switch
 * succeeds, one fails for lack of texts, and one is made in the picker, where saving to the
 * platform may fail. Titles are checked per edition as well.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import '@/core/constants'
import { Orvia } from '@/core/orvia'
import { startLanguage } from '@/core/start/language'
import { translate } from '@/core/texts/texts'
import '@/services'
import LanguageSwitcher from '@/views/directives/language_switcher.vue'

const { rootScope, services } = Orvia
const { commonUtils, kinfoldService, profileService } = services
/**
 * Kept from before the tests, because `restoreAllMocks` undoes spies but not the assignments to
 * `APP_PORTAL`.
 */
const { APP_PORTAL } = window.THEME_CONSTANTS

beforeEach(async () => {
  localStorage.clear()
  await startLanguage()
})
afterEach(() => {
  window.THEME_CONSTANTS.APP_PORTAL = APP_PORTAL
  vi.restoreAllMocks()
})

test('a switch takes the edition\'s own variant everywhere', async () => {
  window.THEME_CONSTANTS.APP_PORTAL = 'pendra'
  const [heard, told] = [vi.fn(), vi.fn()]
  Orvia.listen('languageChanged', heard)
  commonUtils.subscribe('language', told)
  services.dynamicSettingsService.clientFeaturesData = { journey_settings: { objective_name: 'Challenge' } }

  await commonUtils.changeLanguage('es')
  expect(rootScope.CURRENT_LANGUAGE).toBe('es-pendra')
  expect([localStorage.getItem('APP_LANG'), localStorage.getItem('NG_TRANSLATE_LANG_KEY')]).toEqual(['es-pendra', 'es-pendra'])
  expect(heard).toHaveBeenCalledExactlyOnceWith('es-pendra')
  expect(services.dynamicSettingsService.clientFeaturesData, 'in the words of the old language').toBeNull()
  expect(told).toHaveBeenCalledExactlyOnceWith({ language: 'es', edition: 'pendra' })
  expect([commonUtils.getCurrentLanguageCode(), commonUtils.getCurrentLanguage()]).toEqual(['es', 'Spanish'])

  // A new start finds `es-pendra` in storage and tells subscribers once more, again with language
  // and edition apart.
  await startLanguage()
  expect(told).toHaveBeenCalledTimes(2)
  expect(told).toHaveBeenLastCalledWith({ language: 'es', edition: 'pendra' })
})

test('a language whose texts can\'t be had changes nothing, and members hear of it', async () => {
  const told = vi.spyOn(commonUtils, 'openErrorModal').mockReturnValue()
  await commonUtils.changeLanguage('fr')
  expect(told).toHaveBeenCalledOnce()
  expect([rootScope.currentLangCode, localStorage.getItem('APP_LANG')]).toEqual(['en', 'en'])
})

// Plain objects inherit `constructor`, so a lookup that took inherited properties would not give
// the empty title.
test.each([
  ['orvia', 'doctors_list', 'My Providers'], ['velmont', 'doctors_list', 'Care Team'],
  ['orvia', 'constructor', ''], ['orvia', '', ''],
])('title in %s of "%s"', (edition, state, title) => {
  window.THEME_CONSTANTS.APP_PORTAL = edition
  expect(commonUtils.getTranslatedTitle(state)).toBe(title)
})

const switcher = () => mount(LanguageSwitcher, { global: { mocks: { $t: translate } } })

test('members keep their language when the platform does not save the new one', async () => {
  profileService.memberProfile = {} as typeof profileService.memberProfile
  // The first save fails and the second goes through, so one picker shows both outcomes.
  vi.spyOn(profileService, 'setUserLanguage').mockRejectedValueOnce(new Error()).mockResolvedValueOnce(undefined as never)
  const members = vi.spyOn(kinfoldService, 'refreshKinfoldSwitchChoices').mockResolvedValue(undefined as never)
  vi.spyOn(services.dynamicSettingsService, 'refreshMemberDynamicSettingsCache').mockResolvedValue({})
  const picker = switcher().get('select')
  expect(picker.findAll('option').map((option) => option.text())).toEqual(['English', 'Español (Spanish)'])

  await picker.setValue('Spanish')
  await flushPromises()
  // The select had already moved to Spanish, so it has to be set back when the save is rejected.
  expect(picker.element.value).toBe('English')
  expect(members).not.toHaveBeenCalled()

  await picker.setValue('Spanish')
  await vi.waitFor(() => expect(members).toHaveBeenCalledOnce())
  // Each language is named in its own words, with its name in the current language behind it
  // unless both are the same.
  expect(picker.findAll('option').map((option) => option.text())).toEqual(['English (Inglés)', 'Español'])
})
