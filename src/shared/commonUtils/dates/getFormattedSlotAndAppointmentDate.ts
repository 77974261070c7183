import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'

interface FormattedSlotDate { appointmentDate: string, slotTime: string }

/** An appointment time as members read it, in the zone of the clinics. */
export function getFormattedSlotAndAppointmentDate(utc: MomentInput): FormattedSlotDate {
  const slot = moment.utc(utc).tz(OV_CONSTANTS.MEMBER_DEFAULT_TIMEZONE)
  return {
    appointmentDate: slot.format(translate('dddd MMM DD, YYYY')),
    slotTime: slot.format(slot.minutes() ? 'h:mm a' : 'h a').replace('am', 'a.m.').replace('pm', 'p.m.'),
  }
}
