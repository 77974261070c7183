/*
 * Opens the availability dialog and fills in whatever the caller leaves out: four usual periods, a
 * title, a date picker that starts today and a date format. The defaults are worked out anew on
 * each call, so their dates stay right in a session that runs past midnight.
 */
import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { DatePickerOptions } from '../../../date_picker/dateOptions'
import type { AvailabilityChoice, AvailabilitySelection } from '../../../filters/availability/availability_filter.vue'

export interface Availability extends AvailabilitySelection {
  /**
   * By default the ids are the positions 0 to 3. On 10 May, 'Today' has the value 11 May and 'This
   * week' 18 May.
   */
  availabilityChoices: AvailabilityChoice[]
  modalTitle: string
  datePickerOptions: DatePickerOptions
  format: string
}

/** `value` is exclusive: the first day that is too late. */
const usualChoices = (): AvailabilityChoice[] =>
  [['Today', 1], ['This week', 8], ['Next two weeks', 15], ['This month', 31]].map(([name, days], id) => ({
    id, name: translate(name as string), value: moment().add(days, 'days').format(OV_CONSTANTS.ISO_DATE_FORMAT),
  }))

/** Asks how soon an appointment has to be. */
export const openAvailabilityModal = (
  availabilityValue?: AvailabilityChoice, availabilityChoices = usualChoices(), seeBeforeValue?: MomentInput,
  modalTitle = translate('Availability'),
  datePickerOptions: DatePickerOptions = { minDate: moment().startOf('day').toDate() },
  format: string = OV_CONSTANTS.dateFormats[5]!,
) => Orvia.services.modalService.open<AvailabilitySelection>({
  templateUrl: OV_CONSTANTS.templateUrls.availabilityModal,
  resolve: {
    availabilityValue, availabilityChoices, seeBeforeValue, modalTitle, datePickerOptions, format,
  },
})
