/*
 * Turns quiz answers into the nested request object for a risk assessment and keeps it in module
 * state that the setter, the updater and the getter share. Factor and component names are looked
 * up in two tables, and each value is reworded for the model on its way into the object. The
 * setter has to run before the updater, which does nothing while there is no payload.
 */
import { forgetWithMember } from '@/core/storage/forgetWithMember'

/** A quiz value as the risk model takes it. */
export type RiskValue = number | boolean | string
/** Values by risk factor and component, named as in the model's results. */
export type RiskInput = Record<string, Record<string, { value: RiskValue }>>
type Payload = Record<string, unknown>

const NUTS = 'dailyServingsNutProducts'
const GRAIN = 'weeklyServingsWholeGrain'
/**
 * All three get the same truncated share of one number: 7 drinks a week become 2 for each key.
 */
const DRINKS = ['beersPerWeek', 'winePerWeek', 'spiritsPerWeek']
const DAILY = ['dailyServingsVegetables', 'dailyServingsDarkLeafyVegetables', 'dailyServingsFruit', 'dailyServingsDairyProducts']
const MEAT = ['weeklyServingsProcessedMeat', 'weeklyServingsRedMeat', 'weeklyServingsWhiteMeat']

/**
 * A component may fill several request keys. One that isn't listed yields no keys, so its value is
 * left out of the payload.
 */
const COMPONENTS: Record<string, string[] | undefined> = {
  'Sleep Disorders': ['hasDifficultySleeping'],
  'Weight (pounds)': ['weight'],
  'Waist Circumference (inches)': ['waistCircumference'],
  'drink(s)/week': DRINKS,
  'Triglycerides (mg/dL)': ['triglycerides(mg/dL)'],
  Hypercholesterolemia: ['homocysteine(umol/L)'],
  'Feeling Refreshed in the Morning': ['feelsRefreshedInMornings'],
  Smoking: ['isCurrentSmoker'],
  'Physical Activity Score (MET-hr/week)': ['intensity', 'minPerWeek'],
  'Processed Meat (# of weekly servings)': ['weeklyServingsProcessedMeat'],
  'Red Meat (# of weekly servings)': ['weeklyServingsRedMeat'],
  'Dairy (# of daily servings)': ['dailyServingsDairyProducts'],
  'Dark Leafy Vegetables (# of daily servings)': ['dailyServingsDarkLeafyVegetables'],
  'Fruits (# of daily servings)': ['dailyServingsFruit'],
  'Multi-Vitamins (# of years taking it)': ['yearsTakingMultivitamins'],
  'Nuts (# of daily servings)': [NUTS],
  'Vegetables (# of daily servings)': ['dailyServingsVegetables'],
  Vegetarian: ['isVegetarian'],
  'White Meat (# of weekly servings)': ['weeklyServingsWhiteMeat'],
  'Whole Grain (# of weekly servings)': [GRAIN],
  'Systolic Blood Pressure (mmHg)': ['systolicBloodPressure(mmHg)'],
  'Diastolic Blood Pressure (mmHg)': ['diastolicBloodPressure(mmHg)'],
  'Type 2 Diabetes': ['type2Diabetes'],
  Insomnia: ['insomniaOrHypersomnia'],
  'Obstructive Sleep Apnea': ['obstructiveSleepApnea'],
  Homocysteine: ['homocysteine(umol/L)'],
  'Tanning Bed Use (hours/6 months)': ['tanningBedHoursNext6Months'],
  'Future Diesel Exhaust Exposure': ['numYearsOccupationalDieselExhaustExposure'],
  'Radon Exposure (PCi/L)': ['radonExposureLevel'],
  'Total Cholesterol': ['cholesterolTotal(mg/dL)'],
  'HDL Cholesterol (mg/dL)': ['hdl(mg/dL)'],
  'LDL Cholesterol (mg/dL)': ['ldl(mg/dL)'],
}
// "Tryglycerides" is how the model spells it.
const FACTORS: Record<string, string | undefined> = {
  Insomnia: 'hasBeenDiagnosedWith', Hypercholesterolemia: 'hasBeenDiagnosedWith', 'Type 2 Diabetes': 'hasBeenDiagnosedWith',
  'Obstructive Sleep Apnea': 'hasBeenDiagnosedWith', Alcohol: 'alcohol', Tryglycerides: 'medical', Homocysteine: 'medical',
  Cholesterol: 'medical', Smoking: 'smoking', 'Physical Activity': 'activities', Nutrition: 'diet',
}
/**
 * Keys whose value doesn't depend on the quiz. The setter writes them and the updater filters them
 * out, so a converted answer can't overwrite them.
 */
const FIXED: Record<string, string | undefined> = { intensity: 'high-moderate' }
/** This factor has its values in a list with a single record, the others in an object. */
const ACTIVITIES = 'activities'
const MET = 5.25

export const getRiskComponentKeysForAssessPayload = (component: string) => COMPONENTS[component] ?? []
export const getRiskFactorKeyForAssessPayload = (factor: string) => FACTORS[factor] ?? false
export const getConstantValueForRiskComponentKey = (key: string) => FIXED[key] ?? false

/**
 * From 7 servings on, the ranges are passed and the last line gives '1 per day'. Zero gives
 * 'none', and so does `NaN`, which fails each comparison.
 */
function perWeek(servings: number) {
  if (servings === 1) return '1 per week'
  if (servings >= 2 && servings <= 3) return '2-3 per week'
  if (servings >= 4 && servings <= 6) return '4-6 per week'
  return servings > 0 ? '1 per day' : 'none'
}
/**
 * A single serving already falls into '2-3 per week' here, unlike in `perWeek`. 7 to 13 servings
 * count as '1 per day', and 14 reaches the last line as '2 or more per day'.
 */
function ofGrain(servings: number) {
  if (servings >= 1 && servings <= 3) return '2-3 per week'
  if (servings >= 4 && servings <= 6) return '4-6 per week'
  if (servings >= 7 && servings < 14) return '1 per day'
  return servings > 0 ? '2 or more per day' : 'none'
}

/** Converts a value for the model, which takes ranges in words where its results give numbers. */
export function getValueForRiskComponentKey(key: string, value: RiskValue): RiskValue {
  // Booleans leave here as words, before `Number` would make 1 or 0 of them.
  if (typeof value === 'boolean') return value ? 'yes' : 'no'
  // Only the rules below use the number. A key without a rule gets its original value back at the
  // end, so a text survives even where `Number` gives `NaN`.
  const amount = Number(value)
  // The number of drinks is split evenly between beer, wine and spirits.
  if (DRINKS.includes(key)) return Math.trunc(amount / DRINKS.length)
  // Dividing MET-hours by the rate gives hours, and 60 makes minutes of them: 10 becomes 600 /
  // 5.25, cut to 114.
  if (key === 'minPerWeek') return Math.trunc(60 * amount / MET)
  // The scale ends at four: 2 gives '2 per day', 6 gives '4 per day' and 0 gives 'none'.
  if (DAILY.includes(key)) return amount > 0 ? `${amount > 4 ? 4 : amount} per day` : 'none'
  if (key === NUTS) return amount > 0 ? '1 or more per day' : 'none'
  if (MEAT.includes(key)) return perWeek(amount)
  if (key === GRAIN) return ofGrain(amount)
  if (key === 'yearsTakingMultivitamins') return amount > 0 ? amount < 5 ? 'less than 5 years' : '5 or more years' : 'never'
  return value
}

/**
 * Finds the object that takes a factor's values and creates it on first use. Factors with the same
 * key, such as Cholesterol and Homocysteine, share one object. A factor without a key writes to
 * the top level of the data.
 */
function placeOf(data: Payload, factor: string): Payload {
  const key = FACTORS[factor]
  if (!key) return data
  // Assigns only if nothing is there yet. A plain assignment would drop what earlier components
  // have written.
  data[key] ??= key === ACTIVITIES ? [{}] : {}
  return (key === ACTIVITIES ? (data[key] as Payload[])[0] : data[key]) as Payload
}

let payload: { data: Payload } | undefined
// Afterwards the getter returns `undefined` and updates are ignored until the setter builds a new
// payload.
forgetWithMember({ forget: () => { payload = undefined } })
/**
 * Hands out the live object, so later updates show in it. A new call of the setter replaces it,
 * and a reference taken before goes stale.
 */
export const getRequestPayloadDictForAssess = () => payload

/**
 * Starts from an empty object, so nothing of an earlier input remains. For example, the value
 * `true` for Smoking under the factor Smoking ends up as `{ data: { smoking: { isCurrentSmoker:
 * 'yes' } } }`.
 */
export function setRequestPayloadDictForAssess(input: RiskInput) {
  payload = { data: {} }
  for (const [factor, components] of Object.entries(input)) {
    for (const [component, { value }] of Object.entries(components)) {
      updateRequestPayloadDictForAssess(factor, component, value)
      // Without this check, `placeOf` would put the fixed values of an unknown factor at the top
      // level.
      if (!FACTORS[factor]) continue
      for (const key of getRiskComponentKeysForAssessPayload(component)) {
        if (FIXED[key]) placeOf(payload.data, factor)[key] = FIXED[key]
      }
    }
  }
}
export function updateRequestPayloadDictForAssess(factor: string, component: string, value: RiskValue) {
  if (!payload) return
  // Of the two keys for the physical activity score, only `minPerWeek` is left here.
  const changing = getRiskComponentKeysForAssessPayload(component).filter((key) => !FIXED[key])
  for (const key of changing) placeOf(payload.data, factor)[key] = getValueForRiskComponentKey(key, value)
}

const ACTIONS = [
  'Reduce your carbohydrate intake', 'Reduce your sodium intake', 'Improve the quality of your diet', 'Reduce your calorie intake',
  'Reduce your cholesterol intake', 'Eat less red meat', 'Eat less processed meat', 'Increase your physical activity',
  'Smoke fewer cigarettes', 'Reduce your alcohol intake', 'Track your sleep patterns', 'Stop using tanning beds',
  'Reduce consumption of soft drinks', 'Increase your sunlight exposure', 'Increase your Vitamin D intake',
]
/** Pictures are named after the advice, such as `eat_less_red_meat`. */
export const getImageFromAction = (action: string) => ACTIONS.includes(action) ? action.toLowerCase().replaceAll(' ', '_') : undefined
