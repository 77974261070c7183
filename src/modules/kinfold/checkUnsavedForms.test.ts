/*
 * Checks which differences between the original and the updated rights count as unsaved, with
 * section `1` as full access.
 */
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import './checkUnsavedForms'

const { checkUnsavedForms } = Orvia.services

test.each([
  ['nothing', {}, {}, false],
  ['a right that is the same', { 5: '1' }, { 5: '1' }, false],
  ['another right', { 5: '1' }, { 5: '2' }, true],
  ['a new right', {}, { 5: '1' }, true],
  ['a right that is gone', { 5: '1' }, {}, true],
  ['another right below the same full access', { 1: '2', 5: '1' }, { 1: '2', 5: '2' }, false],
  ['another full access', { 1: '1' }, { 1: '2' }, true],
  ['full access that is gone', { 1: '2' }, { 1: '' }, true],
])('%s counts as unsaved: %j, %j, %s', (_, before, now, isUnsaved) => {
  checkUnsavedForms.originalData.selected = before
  checkUnsavedForms.updatedData.selected = now
  expect(checkUnsavedForms.checkKinfoldPageData()).toBe(isUnsaved)
  // The cases fill one shared service directly. Resetting replaces both sides with equal empty
  // forms, so no rights are carried over to the next case.
  checkUnsavedForms.resetAllData()
  expect(checkUnsavedForms.checkKinfoldPageData()).toBe(false)
})
