/*
 * Claims the tab for somebody, ends their session on a page and checks for whom `isLeftByAnother`
 * then counts that page as another's.
 */
import { expect, test } from 'vitest'
import './appStorage'
import { claimTab, endInTab, isLeftByAnother } from './tab'

test.each([[true, true], [false, false]])('what has just been opened is for whoever signs in next, but not on a phone: %s', (isOnPhone, isOwn) => {
  claimTab('alma')
  history.replaceState(null, '', '#/labs/')
  endInTab(() => {}, 'labs', isOnPhone)
  // `alma` gets false either way: a noted page is her own, and otherwise `left` stays empty.
  expect(['gwen', 'alma'].map((name) => isLeftByAnother('labs', name))).toEqual([isOwn, false])
})

test.each([['a guest', true, false], ['a member', undefined, true]])('whoever registers may have been %s', (_, isGuest, isOthers) => {
  claimTab('somebody', isGuest)
  endInTab(() => {}, 'labs', true)
  expect(isLeftByAnother('labs', '')).toBe(isOthers)
})
