import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import type { Answer, Answers } from './quiz'

/* The NPS survey, in which members rate the app. */

const WANTS_HELP = 'b1d3cd1a-5f2b-47f2-9b97-cb483155f907'
const CONTENT = 7
const DELIGHTED = 9

/** After a good rating the thanks close by themselves. */
export const isContent = (answers: Answers) => Number(answers[OV_CONSTANTS.NPS_RATING_QUESTION_ID] ?? 0) >= CONTENT

/** Red, yellow or green for the NPS rating. */
export function ratingColor(question: string, rating: Answer) {
  if (question !== OV_CONSTANTS.NPS_RATING_QUESTION_ID || rating === undefined) return undefined
  return Number(rating) < CONTENT ? 'rgba(223, 0, 0, 0.33)' : Number(rating) < DELIGHTED ? 'rgba(255, 170, 29, 0.33)' : 'rgba(0, 131, 105, 0.33)'
}

export function thanksFor(answers: Answers) {
  if (answers[WANTS_HELP] === 'yes') {
    return {
      title: translate('We\'ll make this right!'),
      text: translate('You\'ll receive an email from our support team within a few days. We really appreciate you helping us build a better experience.'),
    }
  }
  return answers[WANTS_HELP] === 'no' ? {
    title: translate('Thanks again.'),
    text: translate('We\'ve recorded your feedback and really appreciate you helping us build a better experience.'),
  } : undefined
}
