/*
 * Turns sets of grants into rights, then compares which sections end up readable and whether one
 * may be changed. Expected and actual keys are both sorted, so the order within the lists doesn't
 * matter. The last test sets a section's own grant against the general one.
 */
import { expect, test } from 'vitest'
import { OV_CONSTANTS } from '../constants'
import { sectionPermissions } from './sectionPermissions'

const { KINFOLD_ALL_PERMISSION: ALL, KINFOLD_READ_PERMISSION: READ, SECTIONS_MAP } = OV_CONSTANTS
const EVERYTHING = Object.keys(sectionPermissions({}, true)).sort()
const CLINICAL = [
  'allergy', 'carePlans', 'careNeeds', 'diagnose', 'encounter', 'familyHistory', 'immunization', 'procedure', 'surgery', 'vital',
]

test.each([
  ['nothing', {}, false, []],
  ['complete access', {}, true, EVERYTHING],
  ['all sections', { [SECTIONS_MAP.all]: READ }, false, EVERYTHING.filter((key) => key !== 'restrictedSection')],
  ['the clinical summary', { [SECTIONS_MAP.clinicalSummaryAll]: READ }, false,
    [...CLINICAL, 'clinicalSummaryAll', 'clinicalSummaryPage', 'healthTimeline', 'notification']],
  ['labs', { [SECTIONS_MAP.labs]: READ }, false, ['clinicalSummaryAll', 'labs', 'notification']],
])('a grant of %s opens what belongs to it', (_, grants, complete, open) => {
  const rights = sectionPermissions(grants, complete)
  expect(Object.entries(rights).filter(([, { read }]) => read).map(([key]) => key).sort()).toEqual([...open].sort())
  // The partial cases grant only READ, so no section may be changeable there. Complete access
  // needs no grants and sets `all`.
  expect(Object.values(rights).some(({ all }) => all)).toBe(complete)
})

test('a section\'s own grant wins over the inherited one', () => {
  const rights = sectionPermissions({ [SECTIONS_MAP.all]: READ, [SECTIONS_MAP.claims]: ALL }, false)
  expect(rights.claims).toEqual({ all: true, read: true })
  expect(rights.doctors).toEqual({ all: false, read: true })
})
