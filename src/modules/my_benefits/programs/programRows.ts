/*
 * Turns the programs of the service into what the lists show: rows with a percentage and a reward
 * in dollars, and the heading above them. `shownPrograms` computes `done` for each row, and
 * `stateOf` later picks the row's text from it. Missing lists, counts and rewards are allowed
 * throughout, and become no rows, 0 percent and $0 earned.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import { translateMarkup } from '@/core/texts/markup'
import type { WellnessProgram, WellnessProgramList } from './programsService'

const { DOLLAR } = OV_CONSTANTS.CURRENCY_TYPE

export const LIST_FAILURE = 'An error occurred while getting list of program. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'

/** How far members have come, from 0 to 100. */
export const shareDone = ({ completed_challenges_count = 0, total_challenges }: Partial<WellnessProgram>) =>
  total_challenges ? Math.round(completed_challenges_count / total_challenges * 100) : 0

export interface ProgramRow extends WellnessProgram { done: number }

/**
 * The years 2026 and 2027 give "2026-2027"; without an end year the start year stands alone.
 */
const planYear = ({ program_end_year: end, program_start_year: start }: WellnessProgramList) => end ? `${start}-${end}` : start

/** For the list of programs and that of a program's parts: the rows, and above them the text and picture of the first program. */
export function shownPrograms(list: WellnessProgramList) {
  // The heading comes from the first program alone, so the order of the list matters.
  const programs = list.programs ?? []
  return {
    rows: programs.map((program): ProgramRow => ({
      ...program, done: shareDone(program), reward_name: program.reward_name && `${DOLLAR}${program.reward_name}`,
    })),
    picture: programs[0]?.program_landing_image,
    text: programs[0]?.landing_page_description || (list.program_start_year
      ? translateMarkup('Take full advantage of the wellness rewards for the [[program_year]] plan year. You may be leaving money on the table!', {
        program_year: planYear(list),
      }) : undefined),
    earned: `${DOLLAR}${list.total_rewards_earned ?? 0}`,
  }
}

/** The text beside a program's progress bar. */
export function stateOf({ completed_at, done, hide_program_start_text, reward_points }: ProgramRow) {
  // Earned points take precedence over progress. With 0 points the text falls through to the
  // percentage.
  if (reward_points) {
    return [completed_at && translate('COMPLETE!'), translate('You earned [[reward]]!', { reward: `${DOLLAR}${reward_points}` })]
      .filter(Boolean).join(' ')
  }
  // Zero percent reads as not started, even if rounding led there: 1 of 300 challenges gives 0.
  if (done) return translate('[[done]]% Complete', { done })
  return hide_program_start_text ? '' : translate('Let\'s get started!')
}
