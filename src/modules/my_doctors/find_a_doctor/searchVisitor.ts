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

/** The full name, or "Myself" for guests without a name. */
export const nameOfMember = ({ first_name, last_name }: Partial<UserInfo>) =>
  [first_name, last_name].filter(Boolean).join(' ') || translate('Myself')

/** The patient of a search: the member, or somebody named before. `isForAnyAge`: the member's age filters nobody out. */
export function searchVisitor({ appStorage, commonUtils }: Services, userData: unknown, isForAnyAge = false) {
  const member = appStorage.get<UserInfo>('user_info') ?? {}
  /** Whether the id is another member's: after a switch, "Back" leads to addresses with the previous member. */
  const isOfAnother = (id?: string) => !!id && id !== member.uuid && id !== SOMEONE_ELSE
  const inAddress = commonUtils.decodeParams(userData) as BookingUserData
  const named = isOfAnother(inAddress.selectedUserId) ? {} : inAddress
  const ageAt = (birth?: VisitForSelection['dateOfBirth']) => birth ? commonUtils.getAgeFromDob(birth) : undefined

  /** Patient and age to start a search with, if members also book for others. `age` is that of the incoming search. */
  function usual(age?: number): SearchForm {
    const id = named.selectedUserId ?? member.uuid
    if (!Orvia.rootScope.SCHEDULING_FOR_OTHER || !id) return {}
    const visit_for = {
      userData: { id, display_text: named.selectedUserName ?? nameOfMember(member) }, dateOfBirth: named.dateOfBirth,
    }
    const isOther = id === SOMEONE_ELSE
    // Searches name the member without a date of birth, so take it from the member's record. For somebody else it may be missing.
    if (isVelmont()) {
      if (isForAnyAge) return { visit_for }
      const patientAge = ageAt(named.dateOfBirth || (isOther ? undefined : member.date_of_birth))
      // Another age means somebody else, and the booking asks for whom.
      return age == null || age === patientAge ? { visit_for, patientAge } : {}
    }
    // Other editions don't filter by age, but book for the named person.
    return named.dateOfBirth || isOther ? { visit_for } : {}
  }

  /** The search from the address, without its patient if another member searched. */
  const own = <Form extends SearchForm>(form?: Form) =>
    isOfAnother(form?.visit_for?.userData?.id) ? { ...form, visit_for: undefined, patientAge: undefined } : form

  /** The member as the patient of a new search. Velmont only: its searches filter by age. */
  function self(): SearchForm {
    if (!isVelmont() || !Orvia.rootScope.SCHEDULING_FOR_OTHER || !member.uuid) return {}
    return { visit_for: { userData: { id: member.uuid, display_text: nameOfMember(member) } }, patientAge: isForAnyAge ? undefined : member.age }
  }

  /** Asks guests for the patient before the search, as care depends on age. Emergencies skip the question. */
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

/** The patient of a search, for the next one. */
export function patientOf(providerData: unknown): SearchForm {
  const { patientAge, visit_for } = decodeParams(providerData) as SearchForm
  return { patientAge, visit_for }
}

/** An age without `visit_for` is somebody else's, too. */
export const isForOther = ({ patientAge, visit_for }: SearchForm): boolean =>
  visit_for ? visit_for.userData?.id === SOMEONE_ELSE : patientAge != null

/** The patient, in the form that a booking takes. */
export const visitorOf = ({ visit_for: { dateOfBirth, userData } = {} }: SearchForm): BookingUserData => ({
  dateOfBirth: dateOfBirth ? moment(dateOfBirth).format(ISO_DATE_FORMAT) : '',
  selectedUserId: userData?.id, selectedUserName: userData?.display_text,
})

/** Place and distance of a search, for the next one. */
export function placeOf(providerData: unknown): SearchForm {
  const { city, distance, latitude, locationSelect, longitude, state, zipcode } = decodeParams(providerData) as SearchForm
  return { city, distance, latitude, locationSelect, longitude, state, zipcode }
}
