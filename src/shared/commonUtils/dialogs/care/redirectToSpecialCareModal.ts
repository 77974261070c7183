/*
 * Offers two wordings of the special care dialog, picked by `variant`; the rest of the triage
 * passes through unchanged.
 */
import { markup, translateMarkup } from '@/core/texts/markup'
import { openSpecialCareModal } from './openSpecialCareModal'
import type { Triage } from './openSpecialCareModal'

/**
 * All texts are in English, as they serve both as keys for translation and as parts of event
 * names.
 */
const VARIANTS = {
  reserveCovidTest: {
    heading: 'Reserve a COVID Test and Exam',
    paragraph: 'Please click [[spanTextTag]] Go To Urgent Care [[spanTextTagEnd]] to reserve your spot at one of our '
      + '[[company]] Urgent Care locations.',
    text: 'Go To Urgent Care',
  },
  scheduleCovidTest: {
    heading: 'Schedule Patient COVID-19 Testing',
    paragraph: 'Click below to schedule a COVID-19 test at one of our patient testing locations.',
    text: 'Schedule Patient Testing',
  },
}

/** Leads to where COVID-19 tests are booked. */
export function redirectToSpecialCareModal({ variant, ...triage }: Triage & { variant: keyof typeof VARIANTS }): void {
  // For `scheduleCovidTest` the button's event becomes ' Schedule Patient COVID-19 Testing -
  // Clicked schedule patient testing'. The tags are passed for both variants, though only the
  // first paragraph has places for them.
  const { heading, paragraph, text } = VARIANTS[variant]
  openSpecialCareModal(triage, {
    heading,
    paragraph: translateMarkup(paragraph, { spanTextTag: markup`<strong class="themed">`, spanTextTagEnd: markup`</strong>` }),
    button: { id: 'redirect-to-specialCare', text, event: ` ${heading} -  Clicked ${text.toLowerCase()}` },
    cancelEvent: ` ${heading} -  Clicked cancel`,
  })
}
