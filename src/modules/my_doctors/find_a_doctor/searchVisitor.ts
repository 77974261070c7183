import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { decodeParams } from '@/core/wayBack'
import type { BookingUserData } from '@/modules/find_care/scheduling/bookingWizard'
import type { VisitForSelection } from '@/shared/visit_for/visitForSelection'
import { careModes, urgencyIn } from './searchForm'
import type { SearchForm } from './searchForm'

const { ISO_DATE_FORMAT, SOMEONE_ELSE } = OV_CONSTANTS

/** Guests may have no name. */
export const nameOfMember = ({ first_name, last_name }: Partial<UserInfo>) =>
  [first_name, last_name].filter(Boolean).join(' ') || translate('Myself')

/**
 * Who the visit is for: the member, or whomever they named on the way here. `isForAnyAge`: members look for somebody whom they
 * know, and their own age leaves nobody out.
 */
export function searchVisitor({ appStorage, commonUtils }: Services, userData: unknown, isForAnyAge = false) {
  const member = appStorage.get<UserInfo>('user_info') ?? {}
  /** "Back" after a switch leads to addresses that name the last member. */
  const isOfAnother = (id?: string) => !!id && id !== member.uuid && id !== SOMEONE_ELSE
  const inAddress = commonUtils.decodeParams(userData) as BookingUserData
  const named = isOfAnother(inAddress.selectedUserId) ? {} : inAddress
  const ageAt = (birth?: VisitForSelection['dateOfBirth']) => birth ? commonUtils.getAgeFromDob(birth) : undefined

  /** What a search starts with where members also book for others. `age` is that for which care was asked. */
  function usual(age?: number): SearchForm {
    const id = named.selectedUserId ?? member.uuid
    if (!Orvia.rootScope.SCHEDULING_FOR_OTHER || !id) return {}
    const visit_for = {
      userData: { id, display_text: named.selectedUserName ?? nameOfMember(member) }, dateOfBirth: named.dateOfBirth,
    }
    const isOther = id === SOMEONE_ELSE
    // The search for care names the member without a date. A tile there may be quicker than somebody else's.
    if (isVelmont()) {
      if (isForAnyAge) return { visit_for }
      const patientAge = ageAt(named.dateOfBirth || (isOther ? undefined : member.date_of_birth))
      // Care for another age is for somebody else, and the booking asks for whom.
      return age == null || age === patientAge ? { visit_for, patientAge } : {}
    }
    // Other editions find care for every age, and book it for whoever was named.
    return named.dateOfBirth || isOther ? { visit_for } : {}
  }

  /** A search from the address, without whom another member has searched for. */
  const own = <Form extends SearchForm>(form?: Form) =>
    isOfAnother(form?.visit_for?.userData?.id) ? { ...form, visit_for: undefined, patientAge: undefined } : form

  /** Whoever searches for something else does so for themselves, until they say otherwise. Other editions find care for every age. */
  function self(): SearchForm {
    if (!isVelmont() || !Orvia.rootScope.SCHEDULING_FOR_OTHER || !member.uuid) return {}
    return { visit_for: { userData: { id: member.uuid, display_text: nameOfMember(member) } }, patientAge: isForAnyAge ? undefined : member.age }
  }

  /** Guests say it first, since care depends on age. An emergency doesn't wait. */
  function ask(form: SearchForm, search: (changes: SearchForm) => void, giveUp: () => void) {
    const needsAge = !urgencyIn(form).isEmergency && (form.specialityName?.length || careModes.some((mode) => form[mode]))
    if (!needsAge || named.dateOfBirth || member.date_of_birth || typeof form.patientAge === 'number') return
    const self = { id: member.uuid ?? '', display_text: nameOfMember(member) }
    commonUtils.openVisitForModal(
      [self, { id: SOMEONE_ELSE, display_text: translate('Someone else') }], { userData: self }, 'Providers - Find Care - ', 'static',
    ).result.then((visit_for: VisitForSelection) => search({ visit_for, patientAge: ageAt(visit_for.dateOfBirth) }), giveUp)
  }

  return { usual, own, self, ask }
}

/** Whom a search was for; so is the next one that it leads to. */
export function patientOf(providerData: unknown): SearchForm {
  const { patientAge, visit_for } = decodeParams(providerData) as SearchForm
  return { patientAge, visit_for }
}

/** An age alone is somebody else's, too: members are named with theirs. */
export const isForOther = ({ patientAge, visit_for }: SearchForm): boolean =>
  visit_for ? visit_for.userData?.id === SOMEONE_ELSE : patientAge != null

/** Who it is for, as a booking takes it. */
export const visitorOf = ({ visit_for: { dateOfBirth, userData } = {} }: SearchForm): BookingUserData => ({
  dateOfBirth: dateOfBirth ? moment(dateOfBirth).format(ISO_DATE_FORMAT) : '',
  selectedUserId: userData?.id, selectedUserName: userData?.display_text,
})

/** Where a search has looked, and how far from there; the next one that it leads to does, too. */
export function placeOf(providerData: unknown): SearchForm {
  const { city, distance, latitude, locationSelect, longitude, state, zipcode } = decodeParams(providerData) as SearchForm
  return { city, distance, latitude, locationSelect, longitude, state, zipcode }
}
