/*
 * Words the special care dialog for testing young children; where its button leads is up to the
 * `triage` of the caller.
 */
import { translate } from '@/core/texts/texts'
import { openSpecialCareModal } from './openSpecialCareModal'
import type { Triage } from './openSpecialCareModal'

/**
 * Kept in English because the event names contain it; `openSpecialCareModal` translates it for
 * display.
 */
const HEADING = 'Schedule A Child COVID-19 Test'

export function childCovidTestModal(triage: Triage): void {
  openSpecialCareModal(triage, {
    heading: HEADING,
    paragraph: translate('Please save your spot at a [[company]] Urgent Care location to receive a COVID-19 test '
      + 'for children under 5 years old.'),
    button: {
      id: 'go-to-urgentCare', text: 'Find An Urgent Care', event: ` ${HEADING} -  Clicked find an urgent care`,
    },
    cancelEvent: ` ${HEADING} -  Clicked cancel`,
  })
}
