/*
 * Plays the phone's health store with made-up samples and remembered permissions. Asking for
 * access stores one answer for all requested types, which `checkAuthStatus` later reads. Both
 * kinds of query share one generator.
 */
import type { HealthQuery, HealthSample, NativeShell } from '../../src/core/native/bridge'
import { ask } from './screen'
import { valuesOf } from './storage'

const statuses = valuesOf('health')
const DAY = 86_400_000

/** The value around which each kind of sample varies. */
const TYPICAL: Record<string, number> = {
  BodyMass: 165, HeartRate: 1.2, BodyMassIndex: 24.4, Height: 1750, BloodGlucose: 96, BodyTemperature: 98.4,
  StepCount: 6200, SleepAnalysis: 7.4, BloodPressureDiastolic: 79, BloodPressureSystolic: 121, ActiveEnergyBurned: 410,
}

/** One sample a day, with the same value in every query. */
async function samples({ sampleType, startDate, endDate, unit }: HealthQuery) {
  // `HKQuantityTypeIdentifierStepCount` becomes `StepCount`, so 6200; an unlisted type gives
  // samples of 0.
  const typical = TYPICAL[sampleType.replace(/^HK(Quantity|Category)TypeIdentifier/, '')] ?? 0
  const found: HealthSample[] = []
  // Counts UTC days, from the first midnight at or after the start up to but not including the
  // end.
  for (let day = Math.ceil(startDate.getTime() / DAY); day * DAY < endDate.getTime(); day++) {
    // Depends on the day alone and stays within 5%: steps range from 5890 to 6510.
    const quantity = Math.round(typical * (1 + Math.sin(day) / 20) * 10) / 10
    const date = new Date(day * DAY).toISOString()
    found.push({ startDate: date, endDate: date, quantity, unit })
  }
  return found
}

export const healthData: NativeShell['healthData'] = {
  checkAuthStatus: async (type) => statuses.get(type) ?? 'undetermined',
  async requestAuthorization({ readTypes }) {
    const status = await ask('Health', 'Orvia would like to read your health data.', 'Allow', 'Deny') === 'Allow'
      ? 'authorized' : 'denied'
    for (const type of readTypes) statuses.set(type, status)
  },
  querySampleType: samples,
  querySampleTypeAggregated: samples,
}
