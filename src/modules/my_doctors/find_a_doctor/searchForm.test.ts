/*
 * Pins down how a search form is counted, cleaned and turned into a request. The cases cover
 * values that are easily misjudged, such as an age of 0, empty lists, broken link values and kinds
 * of care typed in another language.
 */
import { expect, test } from 'vitest'
import '@/core/rest/Divurodarez'
import { useLanguage } from '@/core/texts/texts'
import { asksForAll, careInWords, countFilters, readableForm, searchRequest, urgencyIn } from './searchForm'
import type { SearchForm } from './searchForm'

const home = { id: 3, display_text: 'Home Address' }
const zip = { id: 1, display_text: 'Zip Code' }
const near = { id: 25, display_text: '25 miles' }

// Favorite and PCP share one count. Age 0 counts because its type is checked, and sort id 3 counts
// while id 0 doesn't; the empty gender list adds nothing, which makes 2. The first row gives 0
// only outside the Velmont edition, where a chosen place always counts.
test.each<[string, SearchForm, number]>([
  ['where members usually search from', { locationSelect: home, distance: near }, 0],
  ['another distance', { locationSelect: home, distance: { id: 5, display_text: '5 miles' } }, 1],
  ['another place', { locationSelect: zip, zipcode: '35205', distance: near }, 1],
  ['both marks of the member', { isFavorite: true, isPCP: true }, 1],
  ['an age of nought, a sort, empty lists', { patientAge: 0, sort_by: { id: 3, label: '', name: '', value: 'distance' }, gender: [] }, 2],
  ['the sort that all searches have', { sort_by: { id: 0, label: '', name: '', value: 'relevance' } }, 0],
])('filters in use: %s', (_, form, count) => {
  expect(countFilters(form, { distance: 25 })).toBe(count)
})

test('a list without anybody is an empty one for whoever looks for themselves, not after a choice', () => {
  const visit_for = { userData: { id: 'ada', display_text: 'Ada Fenwick' } }
  // Only the first form passes: visit_for without a birth date means the member, whose age 42 is
  // ignored. In the second the birth date makes age 7 a filter, and in the third no visit_for is
  // there to excuse the age.
  const forms: SearchForm[] = [
    { visit_for, patientAge: 42, locationSelect: home, search: '' }, { visit_for: { ...visit_for, dateOfBirth: '2015-01-05' }, patientAge: 7 },
    { patientAge: 42 }, { search: 'Or' }, { distance: near }, { gender: ['F'] },
  ]
  expect(forms.map(asksForAll)).toEqual([true, false, false, false, false, false])
})

test('a search is asked for from the place that was chosen last', () => {
  const place = { latitude: 33.5, longitude: -86.8, zipcode: '35205' }
  const asked = (locationSelect: typeof home) => {
    const { latitude, zipcode } = searchRequest({ ...place, locationSelect }, {}, 'Ortiz')
    return { latitude, zipcode }
  }
  // toEqual ignores undefined properties, so the latitude that was left out needn't be listed.
  expect(asked(zip)).toEqual({ zipcode: '35205' })
  expect(asked({ id: 4, display_text: 'Current Location' })).toEqual({ latitude: 33.5 })
  expect(asked(home)).toEqual({})
})

test('what a damaged link holds is left out of the search', () => {
  // The text '7' and null stand where lists belong, and 'here' is no zip code, so all three are
  // dropped. The empty insurances in the request are its own default.
  const form = readableForm({ search: 'Ortiz', specialities: '7', insurances: null, gender: ['F'], zipcode: 'here', locationSelect: zip } as unknown as SearchForm)
  expect(searchRequest(form, {}, form.search)).toEqual({ search: 'Ortiz', gender: 'F', insurances: [], show_excluded_specialities: false })
})

test('care that can’t wait is searched for as such by whatever name it goes', async () => {
  await useLanguage('es')
  // The third text lacks its accent and ends in a space, yet must still match. Emergency care
  // counts as urgent too, but not the other way round.
  const found = ['Atención de emergencia', 'Emergency Department', 'atencion de urgencia ', 'Ortiz']
    .map((search) => [searchRequest({}, {}, search).search, urgencyIn({ search })])
  // Kinds of care show translated, other texts as typed.
  const shown = ['Urgent Care', 'Home'].map(careInWords)
  // Switched back before the checks, so a failing one doesn't leave later tests in Spanish.
  await useLanguage('en')
  expect(found).toEqual([
    ['Emergency Care', { isEmergency: true, isUrgent: true }], ['Emergency Department', { isEmergency: true, isUrgent: true }],
    ['Urgent Care', { isEmergency: false, isUrgent: true }], ['Ortiz', { isEmergency: false, isUrgent: false }],
  ])
  expect(shown).toEqual(['Atención de urgencia', 'Home'])
})
