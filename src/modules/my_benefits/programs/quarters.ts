/*
 * Prepares the challenges of a program for display, sorted by `order`, and works out which count
 * and which quarter is running. Comparisons go by calendar day rather than by time, so the last
 * day of a period still belongs to it in full.
 */
import { toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { ProgramChallenge, ProgramQuarter } from './programsService'

/**
 * Sorts a copy, because `sort` would reorder the list of the loaded program itself.
 */
const byOrder = (challenges?: ProgramChallenge[] | null) => [...challenges ?? []].sort((one, other) => one.order - other.order)

/** `isLate`: done too late for the program's time frame, so it doesn't count. */
export interface YearlyChallenge extends ProgramChallenge { isLate?: boolean }
/**
 * Nothing is late without a time frame's end, a completion date or a limit on the challenge.
 * Completion times are read as UTC and moved to local time first, since that can change the day.
 */
export const yearly = (challenges?: ProgramChallenge[] | null, timeFrameEnd?: string | null): YearlyChallenge[] =>
  byOrder(challenges).map((challenge) => ({
    ...challenge,
    isLate: !!(challenge.time_frame_limited && challenge.completed_date && timeFrameEnd
      && moment.utc(challenge.completed_date).local().isAfter(toDay(timeFrameEnd), 'day')),
  }))

/** A quarter with its steps: its challenges, and the goal of the health journey as one more step. */
export function shownQuarter(quarter: ProgramQuarter) {
  const { max_completed_challenge_count: goal, total_completed_challenge: completed } = quarter
  const challenges = byOrder(quarter.challenges)
  const start = toDay(quarter.quarter_start_date)
  const end = toDay(quarter.quarter_end_date)
  // A goal of 0 counts as met from the start.
  const isGoalMet = completed >= goal
  return {
    ...quarter, isGoalMet, challenges,
    steps: challenges.length + 1,
    stepsDone: challenges.filter(({ completed_date }) => completed_date).length + Number(isGoalMet),
    isCurrent: quarter.detail_available && !!start && !!end && toDay(new Date())!.isBetween(start, end, 'day', '[]'),
    dates: [start, end].map((day) => day?.format(translate('MMM D'))).filter(Boolean).join(' - '),
  }
}
export type ShownQuarter = ReturnType<typeof shownQuarter>
