/*
 * Checks how single risk values are put into the terms of the risk model and how a whole set of
 * them becomes its request payload. The payload is kept inside the module: one call sets it,
 * another changes a single value, and a third reads it.
 */
import { expect, test } from 'vitest'
import {
  getImageFromAction, getRequestPayloadDictForAssess, getValueForRiskComponentKey, setRequestPayloadDictForAssess,
  updateRequestPayloadDictForAssess,
} from './riskPayload'

// The drinks fit a weekly total shared among three kinds and rounded down: 2 gives 0 and 3 gives
// 1. Frequencies become the nearest wording on offer, so 1.5 a week is told as '1 per day'.
test.each([
  ['weight', true, 'yes'], ['beersPerWeek', 2, 0], ['winePerWeek', 3, 1], ['minPerWeek', 10.5, 120],
  ['dailyServingsFruit', 6, '4 per day'], ['dailyServingsFruit', 0, 'none'], ['dailyServingsNutProducts', 3, '1 or more per day'],
  ['weeklyServingsWhiteMeat', 1.5, '1 per day'], ['weeklyServingsRedMeat', 5, '4-6 per week'], ['weeklyServingsWholeGrain', 1, '2-3 per week'],
  ['weeklyServingsWholeGrain', 14, '2 or more per day'], ['yearsTakingMultivitamins', 5, '5 or more years'], ['weight', 180, 180],
])('%s of %s is told as %s', (key, value, told) => {
  expect(getValueForRiskComponentKey(key, value)).toBe(told)
})

// The headings of the input don't survive: 7 drinks a week become 2 of each kind, and the activity
// score becomes an entry with minutes.
test('the values stand where the model looks for them', () => {
  setRequestPayloadDictForAssess({
    'Physical Activity': { 'Physical Activity Score (MET-hr/week)': { value: 10.5 } }, Alcohol: { 'drink(s)/week': { value: 7 } },
    Body: { 'Weight (pounds)': { value: 180 } }, Triglycerides: { 'Triglycerides (mg/dL)': { value: 150 } },
  })
  expect(getRequestPayloadDictForAssess()).toEqual({
    data: {
      activities: [{ intensity: 'high-moderate', minPerWeek: 120 }], alcohol: { beersPerWeek: 2, winePerWeek: 2, spiritsPerWeek: 2 },
      weight: 180, 'triglycerides(mg/dL)': 150,
    },
  })
  // Relies on the payload set above. Twice the score, 21 instead of 10.5, gives twice the minutes,
  // 240 instead of 120.
  updateRequestPayloadDictForAssess('Physical Activity', 'Physical Activity Score (MET-hr/week)', 21)
  expect(getRequestPayloadDictForAssess()?.data.activities).toEqual([{ intensity: 'high-moderate', minPerWeek: 240 }])
  expect(getImageFromAction('Increase your Vitamin D intake')).toBe('increase_your_vitamin_d_intake')
})
