/*
 * Checks the figures and texts of programs and quarters, mostly at their edges: rounding, missing
 * values, the last day of a period and time zones. The last test runs three screens against
 * stubbed services, to see that each loads again when something pending has been sent.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { NestedProgramsCtrl } from './NestedProgramsCtrl'
import { programDetailCtrl } from './programDetailCtrl'
import type { ProgramRow } from './programRows'
import { shareDone, shownPrograms, stateOf } from './programRows'
import { ProgramsCtrl } from './ProgramsCtrl'
import type { ProgramQuarter } from './programsService'
import { shownQuarter, yearly } from './quarters'

/**
 * A row that is neither started nor rewarded, so each case names only what differs.
 */
const row = (special: Partial<ProgramRow>) => ({ id: 1, program_id: 1, program_name: 'Heart', done: 0, ...special })

// 3 of 8 is 37.5 and rounds up to 38. A total of 0 must not lead to a division.
test.each([
  [{ completed_challenges_count: 3, total_challenges: 8 }, 38],
  [{ completed_challenges_count: 3, total_challenges: 0 }, 0],
  [{}, 0],
])('%o is %i percent', (program, share) => { expect(shareDone(program)).toBe(share) })

test.each([
  [{ reward_points: 50, completed_at: '2026-05-01' }, 'COMPLETE! You earned $50!'],
  [{ reward_points: 50 }, 'You earned $50!'],
  [{ done: 38 }, '38% Complete'],
  [{}, 'Let\'s get started!'],
  [{ hide_program_start_text: true }, ''],
])('%o reads "%s"', (special, text) => { expect(stateOf(row(special))).toBe(text) })

// A clock or time zone left in place would change the results of the tests that follow.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test.each([
  ['its last day belongs to a quarter', '2027-03-31T22:00:00', true],
  ['the next day doesn’t', '2027-04-01T00:30:00', false],
])('%s, and the goal of the journey is one more step', (_, now, isCurrent) => {
  // `shownQuarter` compares with the current date, so the clock has to be set before it is called.
  vi.useFakeTimers({ now: new Date(now) })
  const quarter: ProgramQuarter = {
    quarter_number: 1, detail_available: true, quarter_start_date: '2027-01-01', quarter_end_date: '2027-03-31',
    challenges: [{ id: 1, order: 2, completed_date: '2027-02-01T10:00:00Z' }, { id: 2, order: 1 }],
    total_completed_challenge: 4, max_completed_challenge_count: 4,
  }
  // One of two challenges is done and the goal of 4 is met, which makes 2 of 3 steps.
  expect(shownQuarter(quarter)).toMatchObject({ isCurrent, stepsDone: 2, steps: 3, dates: 'Jan 1 - Mar 31' })
  // With 3 of 4 the goal is missed, so only the completed challenge counts.
  expect(shownQuarter({ ...quarter, total_completed_challenge: 3 }).stepsDone).toBe(1)
})

test('a challenge done after the time frame of its program counts no more, by the days of where the member is', () => {
  // In May New York is four hours behind UTC, so a time early in the UTC day falls on the day
  // before.
  vi.stubEnv('TZ', 'America/New_York')
  const challenges = [
    { id: 1, order: 3, time_frame_limited: true, completed_date: '2027-05-02T11:00:00Z' },
    { id: 2, order: 1, time_frame_limited: true, completed_date: '2027-05-01T11:00:00Z' },
    { id: 3, order: 2, completed_date: '2027-05-09T11:00:00Z' },
    { id: 4, order: 4, time_frame_limited: true, completed_date: '2027-05-02T02:00:00' },
  ]
  // The ids follow `order`. Challenge 1 was done on May 2 at 7:00 local time and is late.
  // Challenge 4 has no zone and is read as UTC, which makes it 22:00 on May 1. Challenge 3 has no
  // time limit, so its later date doesn't matter.
  expect(yearly(challenges, '2027-05-01').map(({ id, isLate }) => [id, isLate])).toEqual([[2, false], [3, false], [1, true], [4, false]])
})

test('a program without lists, and without a reward yet, is no failure', () => {
  expect(yearly(null)).toEqual([])
  expect(shownPrograms({ total_rewards_earned: null })).toMatchObject({ rows: [], earned: '$0' })
})

test.each([ProgramsCtrl, NestedProgramsCtrl, programDetailCtrl])('%o asks again once an affidavit has arrived that was on its way', async (screen) => {
  // One answer serves all three requests: the lists read it as having no programs, the detail page
  // as having no challenges.
  const ask = vi.fn(async () => ({ program_title: 'Heart' }))
  const services = {
    commonUtils: { getTranslatedTitle: () => '' }, dynamicSettingsService: { memberDynamicSettings: async () => ({}) },
    programsService: { getChildProgramsList: ask, getProgramsDetail: ask, getProgramsList: ask, openWellnessProgramExplainerModal: async () => {} },
  } as unknown as Services
  let arrive!: () => void
  // This has to be on its way before the screen is set up, and stays pending until `arrive` is
  // called.
  void sending(() => '').send(() => new Promise<void>((arrived) => { arrive = arrived }))
  // The screens set up watchers outside a component, so a scope owns them and ends them with
  // `stop`.
  const scope = effectScope()
  scope.run(() => screen(services, { params: { program: 1 } } as never))
  await flushPromises()
  // The first load doesn't wait for what is being sent.
  expect(ask).toHaveBeenCalledTimes(1)
  arrive()
  await flushPromises()
  expect(ask).toHaveBeenCalledTimes(2)
  scope.stop()
})
