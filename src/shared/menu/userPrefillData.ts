import { toDay } from '@/core/texts/days'
import { nationalPhone } from '../commonUtils/text/nationalPhone'

/** Initial values for forms of outside views. */
export const userPrefillData = (stored: UserInfo | undefined, profile: MemberProfile) => ({
  first_name: stored?.first_name,
  middle_name: profile.user?.middle_name,
  last_name: stored?.last_name,
  email: stored?.email,
  date_of_birth: toDay(stored?.date_of_birth)?.format('M/D/YYYY'),
  address_1: profile.address_line_1,
  address_2: profile.address_line_2,
  city: profile.city,
  state: profile.state,
  zipcode: profile.zipcode,
  sex_at_birth: profile.user?.gender,
  phone: nationalPhone(profile.user?.phone),
})
