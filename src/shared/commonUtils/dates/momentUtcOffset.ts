import type { Moment, MomentSetObject } from 'moment'
import moment from '@/core/texts/moment'

/** Now in UTC, with the given hour, minute and so on. */
export const momentUtcOffset = (fields: MomentSetObject): Moment => moment().utcOffset(0).set(fields)
