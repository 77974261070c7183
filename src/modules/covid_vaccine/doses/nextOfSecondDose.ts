import { OV_CONSTANTS } from '@/core/constants'
import moment from '@/core/texts/moment'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'

const { ISO_DATE_FORMAT, VACCINATION_APPOINTMENT_STATUS: { ARRIVED, CANCELED, NO_SHOW } } = OV_CONSTANTS

/** The second dose can be booked once the first was given, and not if the first was canceled or missed. */
export function nextOfSecondDose(doseOne?: Pick<AppointmentRecord, 'appointment_status' | 'slot'>): 'book' | 'refuse' | 'wait' {
  const status = doseOne?.appointment_status
  if (status === ARRIVED && moment().format(ISO_DATE_FORMAT) >= (doseOne!.slot ?? '').split('T')[0]!) return 'book'
  return status === CANCELED || status === NO_SHOW ? 'refuse' : 'wait'
}
