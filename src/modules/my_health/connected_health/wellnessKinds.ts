import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import type { WellnessDeviceEntry, WellnessOverview, WellnessPath, WellnessSources, WellnessSummary, WellnessView } from './wellness'
import type { WellnessCalls } from './wellnessCalls'

const { CONNECTED_HEALTH, WELLNESS_DEVICE_DATA_TYPES: TYPE } = OV_CONSTANTS

export interface WellnessKind {
  title: string
  /** Replaces the title on the card. */
  label?: string
  icon: string
  path: WellnessPath
  detail: Exclude<Extract<keyof WellnessCalls, `get${string}Detail`>, 'getLabTestsDetail'>
  /** Key of the kind's sources in `WellnessSources`. */
  source: string
  unit?: string
  show?: (value: number, today: WellnessSummary) => string
  /** The card has a dial that ends at this value. */
  most?: number
  /** Text with the time of the last sync. The placeholder's name differs by kind. */
  synced: string
  /** Shows on the card while there are no readings. */
  invitation?: string
  about?: string
  reference?: string
}

const MOST = 99_999
export const feetAndInches = (millimetres: number) => Orvia.filters.toFeetInch(millimetres, 'mm')
const HEART_INSTITUTE = 'National Heart, Lung, and Blood Institute'

/** By the kind's name in the app's addresses, in the order of the cards. */
export const WELLNESS_KINDS: Partial<Record<string, WellnessKind>> = {
  waterConsumption: {
    title: 'Water Consumption', icon: 'icon-drop', path: 'water-consumption', detail: 'getWaterConsumptionDetail',
    source: 'Water-Consumption', unit: 'oz', most: MOST, synced: 'Last Synced: [[last_sync]]', invitation: 'Connect A Source',
    about: 'This is how much you drink in a day. Many adults need about 64 ounces, and more when it is hot or they exercise. If you have a heart or kidney condition, ask your doctor how much is right for you.',
  },
  steps: {
    title: 'Steps', label: 'Steps Today', icon: 'icon-steps', path: 'steps', detail: 'getStepsDetail', source: TYPE.ACTIVITY,
    most: MOST, synced: 'Last Synced: [[last_sync]]', invitation: 'Connect A Source',
    about: 'Steps show how much you move in a day. Many healthy adults take between 4,000 and 10,000. A ten-minute walk adds about 1,000.',
  },
  calories: {
    title: 'Calories', label: 'Calories Burned', icon: 'icon-action', path: 'calories', detail: 'getCaloriesDetail',
    source: TYPE.ACTIVITY, unit: 'kcal', most: MOST, synced: 'Last Synced: [[calories_last_sync]]',
    about: 'This is the energy your body uses in a day, at rest and when you move. Most adults use between 1,600 and 3,000 calories, depending on their age, size and activity.',
  },
  bloodPressure: {
    title: 'Blood Pressure', icon: 'icon-heartbeat', path: 'blood-pressure', detail: 'getBloodPressureDetail',
    source: TYPE.BLOOD_PRESSURE, unit: 'mmHg', show: (systolic, { diastolic }) => `${systolic}/${numberOf(diastolic) ?? diastolic ?? '–'}`,
    synced: 'Last Synced: [[bp_last_sync]]', reference: HEART_INSTITUTE,
    about: 'Blood pressure is how hard your blood pushes against the walls of your arteries: the first number while your heart beats, the second between two beats. For most adults less than 120/80 is normal.',
  },
  heartRate: {
    title: 'Heart Rate', icon: 'icon-heart', path: 'heart-rate', detail: 'getHeartRateDetail', source: TYPE.HEART_RATE,
    unit: 'bpm', synced: 'Last Synced: [[hr_last_sync]]',
  },
  sleep: {
    title: 'Sleep', icon: 'icon-sleep', path: 'sleep', detail: 'getSleepDetail', source: TYPE.SLEEP, unit: 'Hrs.',
    show: (minutes) => (minutes / 60).toFixed(1), most: 23 * 60, synced: 'Last Synced: [[sleep_last_sync]]',
    about: 'Sleep lets your body and mind recover. Most adults need seven to nine hours a night.',
  },
  weight: {
    title: 'Weight', icon: 'icon-scale', path: 'weight', detail: 'getWeightDetail', source: TYPE.WEIGHT, unit: 'lbs.',
    show: (pounds) => String(Math.round(pounds)), synced: 'Last Synced: [[weight_last_sync]]',
  },
  bloodGlucose: {
    title: 'Blood Glucose', icon: 'icon-beaker', path: 'blood-glucose', detail: 'getBloodGlucoseDetail',
    source: TYPE.BLOOD_GLUCOSE, unit: 'mg/dL', synced: 'Last Synced: [[bg_last_sync]]',
    about: 'Blood glucose is the sugar in your blood. Before a meal, 70 to 99 mg/dL is normal for people without diabetes. If you have diabetes, go by the range that your doctor has given you.',
  },
  bloodOxygen: {
    title: 'Blood Oxygen', icon: 'icon-wind', path: 'blood-oxygen', detail: 'getBloodOxygenDetail', source: TYPE.BLOOD_OXYGEN,
    unit: 'SpO2(%)', synced: 'Last Synced: [[bo_last_sync]]',
    about: 'Blood oxygen tells how much oxygen your blood carries. For most people 95 to 100 percent is normal.',
  },
  bmi: {
    title: 'BMI', icon: 'icon-chart', path: 'bmi', detail: 'getBMIDetail', source: TYPE.BMI, unit: 'kg/m²',
    show: (value) => value.toFixed(1), synced: 'Last Synced: [[bmi_last_sync]]', reference: HEART_INSTITUTE,
    about: 'The body mass index compares your weight with your height. For most adults 18.5 to 24.9 is a healthy range. It doesn’t tell muscle from fat.',
  },
  bodyFat: {
    title: 'Body Fat', icon: 'icon-people-useroutline', path: 'body-fat', detail: 'getBodyFatDetail', source: TYPE.BODY_FAT,
    show: (value) => value.toFixed(2), synced: 'Last Synced: [[body_fat_last_sync]]',
    about: 'This is the share of your weight that is fat. What is healthy depends on your age and sex: often 18 to 24 percent for men, and 25 to 31 percent for women.',
  },
  height: {
    title: 'Height', icon: 'icon-ruler', path: 'height', detail: 'getHeightDetail', source: TYPE.HEIGHT,
    show: (length) => Orvia.filters.toFeetInch(length), synced: 'Last Synced: [[height_last_sync]]',
  },
  temperature: {
    title: 'Temperature', icon: 'icon-thermometer', path: 'temperature', detail: 'getTemperatureDetail',
    source: TYPE.TEMPERATURE, unit: 'F', show: (degrees) => Orvia.filters.toFahrenheit(degrees).toLocaleString('en-US', { maximumFractionDigits: 2 }), synced: 'Last Synced: [[temperature_last_sync]]',
    about: 'A normal body temperature is between 97 °F and 99 °F. It changes over the day. From 100.4 °F on it is a fever.',
  },
  // Has no card.
  fitness: {
    title: 'Fitness', icon: 'icon-steps', path: 'fitness', detail: 'getFitnessDetail', source: TYPE.ACTIVITY, synced: '',
    about: 'This is the time you exercise. Adults should be active for at least 150 minutes a week, for example with a brisk walk of 30 minutes on five days.',
  },
} satisfies Record<WellnessView, WellnessKind>

const metrics = new Map<string, { keyInFitnessData: string, valueToCheck: readonly (keyof WellnessSummary)[] }>(CONNECTED_HEALTH.DATA_METRICS)
type Summaries = WellnessOverview['data'] | undefined

export const summaryOf = (view: string, summaries: Summaries) => summaries?.[metrics.get(view)?.keyInFitnessData ?? '']

const plain = (name: string) => name.replace(/[\W_]/g, '').toLowerCase()
/** The sources of one kind of data, whose name may come as "Blood-Oxygen" or "Blood-oxygen". */
export const sourcesOf = (sources: WellnessSources | null, type = ''): WellnessDeviceEntry[] =>
  recordsOf(Object.entries(sources ?? {}).find(([name]) => plain(name) === plain(type))?.[1])

const COUNTED = ['steps_today', 'water_consumption_today']
/** Whether there are readings to show. 0 steps or 0 water count as none, any other 0 was measured. */
export const hasReadings = (view: string, summary: WellnessSummary) => !!metrics.get(view)?.valueToCheck.some((field) => {
  const value = summary[field]
  return value === 0 ? !COUNTED.includes(field) : !!value
})

/** Today's value, which may be 0. Decimals may come as texts, and a sensor at its limit says "LOW". */
export function todayOf(view: string, summary: WellnessSummary): number | string | null {
  const field = metrics.get(view)?.valueToCheck.find((name) => name !== 'wellness_data_exists')
  const value: unknown = summary[field!]
  return numberOf(value) ?? (typeof value === 'string' && value.trim() || null)
}

/** On which side a value lies beyond what its sensor can measure, such as "LOW", "HI", "LO (<40)" or "<40". */
export function beyondSensor(value: unknown): { side: 'Low' | 'High', limit?: number } | undefined {
  const [, word, sign, limit] = /^\s*(?:(low?|hi(?:gh)?)\s*(?:\(.*\)\s*)?$|([<>])=?\s*([\d.,]+))/i.exec(String(value ?? '')) ?? []
  if (!word && !sign) return
  return { side: /^[l<]/i.test(word ?? sign!) ? 'Low' : 'High', limit: numberOf(limit) }
}
/** A text in place of a number: "LO" and "LOW" read "Low". */
export function writtenText(text: string) {
  const beyond = beyondSensor(text)
  return beyond && beyond.limit === undefined ? translate(beyond.side) : text
}
