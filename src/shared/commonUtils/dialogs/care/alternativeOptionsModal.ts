/*
 * Words one case of the special care dialog: its button leads to the provider search, whatever
 * else the triage hands over.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import { openSpecialCareModal } from './openSpecialCareModal'
import type { Triage } from './openSpecialCareModal'

/** Says that the location doesn't offer the COVID-19 test, and leads to others. */
export function alternativeOptionsModal(triage: Omit<Triage, 'mainMenuKeysId'>): void {
  // `mainMenuKeysId` comes after the spread, so it wins over one that `triage` might still carry
  // at run time. Without a `cancelEvent`, the dialog gets no Cancel button.
  openSpecialCareModal({ ...triage, mainMenuKeysId: OV_CONSTANTS.mainMenuKeys.covidProvider }, {
    heading: 'Associate Testing - Alternative Options',
    paragraph: translate('This location does not offer the test you are seeking. Click below to select a location '
      + 'with the desired test (Wellness OR Symptoms/Exposure) in the tile.'),
    button: {
      id: 'associate-testing-locations', text: 'Associate Testing Locations',
      event: '  Clicked associate testing locations',
    },
  })
}
