/*
 * Decides whether an entry is the current one. The state must be in its `select`; entries that
 * share the provider search are then told apart by flags in the route parameters.
 */
import type { RouteParams } from '@/core/routes'
import { decodeParams, wayBackIn } from '@/core/wayBack'
import type { MenuItem } from './menuItem'

export interface Place { state: string, params: RouteParams }

/** Entries that all open the provider search, each with the parameter that marks its kind of care. */
const ERRANDS: Record<string, string> = {
  'covid-vaccine': 'isCovidVaccineFlow', 'urgent-care': 'isUrgentCare', 'emergency-care': 'isEmergencyCare',
  'primary-care': 'isPrimaryCare',
}

function isOn(errand: string, { providerData, ...params }: RouteParams) {
  const before = wayBackIn(params)
  return [params, decodeParams(providerData), decodeParams(before.params?.providerData)]
    .some((record) => !!record[errand])
}

export function isMenuActive({ id, select }: MenuItem, { params, state }: Place) {
  if (!select?.includes(state)) return false
  if (id === 'find-care-search') return !isOn('isCovidVaccineFlow', params)
  const errand = ERRANDS[id]
  // Outside the table `select` alone decides. `vaccine_doses` needs no flag, unlike the shared
  // search pages.
  return !errand || state === 'vaccine_doses' || isOn(errand, params)
}
