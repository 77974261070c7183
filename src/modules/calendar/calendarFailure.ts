import { refusalsOf } from '@/core/rest/refusals'
import { failureOf } from '@/modules/my_doctors/appointments/changeAppointment'

/** What the platform has to say, else the screen's own words. */
export const calendarFailure = (error: unknown, text: string) => Object.values(refusalsOf(error)).at(-1) ?? failureOf(error, text)
