/*
 * Checks the rules for switching a single permission and for deriving Full Access from the other
 * sections.
 */
import { expect, test } from 'vitest'
import type { KinfoldSectionChoice } from '@/shared/records/kinfoldMember'
import { grantAfter, EDIT, followSections, validatedPermissions, VIEW } from './grants'

const section = (id: number, ...parts: number[]): KinfoldSectionChoice =>
  ({ id, display_text: `${id}`, sub_categories: parts.map((part) => section(part)) })
/**
 * Sections 4 and 5 are parts of 3, and 1 acts as Full Access.
 */
const sections = [section(1), section(2), section(3, 4, 5)]

test.each([
  ['View on', undefined, VIEW, VIEW], ['View off', VIEW, VIEW, undefined], ['View off while editing', EDIT, VIEW, undefined],
  ['Edit on', undefined, EDIT, EDIT], ['Edit on while viewing', VIEW, EDIT, EDIT], ['Edit off', EDIT, EDIT, undefined],
])('%s', (_, before, pressed, now) => { expect(grantAfter(before, pressed)).toBe(now) })

test.each([
  ['every section agrees', { 2: 1, 3: 1, 4: 1, 5: 1 }, { 1: 1 }],
  ['one is missing', { 1: 2, 2: 2, 3: 2, 4: 2 }, { 2: 2, 3: 2, 4: 2 }],
  ['one is lower', { 1: 2, 2: 1, 3: 2, 4: 2, 5: 2 }, { 2: 1, 3: 2, 4: 2, 5: 2 }],
  ['nothing is shared', { 1: 1 }, {}],
])('full access is sent only when %s', (_, grants: Record<string, number | undefined>, sent) => {
  // Changes `grants` in place. In "one is lower", section 2 has 1 and the rest have 2, so entry 1
  // becomes undefined and the four single grants are sent.
  followSections(grants, sections)
  expect(validatedPermissions(grants)).toEqual(sent)
})
