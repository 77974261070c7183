/*
 * Reads and changes the sample member's profile, email address, photo, settings and signed
 * documents. The member object itself is the store: handlers write to it, and `profileOf` and
 * `formOf` build their answers from it anew each time. A new email address takes two steps, as
 * `update_profile` leaves it waiting in `platform.kept` and `email_update.verify` moves it to the
 * member. Other areas use `profileOf` and `homeOf` for the member's address.
 */
import type { ProfileFormRecord } from '@/modules/settings/profile/profileForm'
import { postalAddress } from '@/shared/commonUtils/text/postalAddress'
import type { SampleMember } from '../members'
import { clientOf } from '../organisations'
import { Refusal } from '../platform'
import type { Handlers, Platform } from '../platform'
import { ageOf, home } from '../world'
import type { Address } from '../world'
import { isTaken } from './accounts'
import { documentAddress } from './files'
import { placeNamed } from './geocoder'
import { doneAt } from './journeys'
import { planInProfile } from './payors'

/**
 * `member.profile` is spread last, so whatever it holds wins over the defaults above it, the
 * address of `home` included. Handlers that change such a field have to write it there.
 */
export const profileOf = (member: SampleMember) => ({
  id: 1,
  user: {
    first_name: member.first_name, middle_name: member.middle_name ?? '', last_name: member.last_name, date_of_birth: member.date_of_birth,
    full_name: `${member.first_name} ${member.last_name}`, age: ageOf(member), gender: member.gender,
    gender_code: member.gender[0], phone: member.phone, profile_pic: member.photo ?? '', language: member.language ?? 'en',
  },
  address_line_1: home.address_line_1, address_line_2: '', city: home.city, state: home.state, zipcode: home.zipcode,
  has_company_plan: false, future_insurance_available: false, pco_number: '8005550133',
  is_admin_impersonation: false, client_company_name: 'Orvia Health', client_slug: 'orvia',
  external_service_ids: {}, is_data_shared_with_client: true, display_sensitive_data: true,
  accepted_terms: member.session.accepted_terms ?? true, accepted_client_terms: member.session.accepted_terms ?? true,
  accept_new_terms: null,
  ...member.profile,
}) satisfies MemberProfile
/** Searches without another place begin at the member's address, or at Ada's if the geocoder doesn't know it. */
export const homeOf = (member: SampleMember): Address => placeNamed(postalAddress(profileOf(member))) ?? home

/**
 * The form sends the letter and the member keeps the word; `formOf` goes back by taking the word's
 * first letter.
 */
const GENDERS: Record<string, SampleMember['gender']> = { F: 'Female', M: 'Male', U: 'Unknown' }

/** The profile as its form has it: most fields are at the top, not in `user`. */
function formOf(member: SampleMember): ProfileFormRecord {
  const { address_line_1, address_line_2, city, state, zipcode } = profileOf(member)
  const { first_name, middle_name = '', last_name, date_of_birth, email, gender, phone, photo = '' } = member
  return {
    first_name, middle_name, last_name, address_line_1, address_line_2, city, state, zipcode, email, phone,
    date_of_birth, gender: gender[0], age: ageOf(member), user: { profile_pic: photo },
  }
}

/**
 * Signatures by document type; a type without an entry has not been signed.
 */
const documentsOf = (platform: Platform, member: SampleMember) =>
  platform.own(member, 'documents', (): Record<string, unknown> => ({}))

export const profile: Handlers = {
  profile: {
    GET: ({ headers, member, platform }) => {
      const { company, slug } = clientOf({ headers })
      // Only members of a client use that client's edition, so the edition says who their client is.
      return {
        ...profileOf(member), ...planInProfile(platform, member), ...slug !== 'orvia' && { client_slug: slug, client_company_name: company },
      }
    },
  },
  change_language: {
    PUT: ({ body, member }) => { member.language = String(body.language) },
  },
  update_profile: {
    GET: ({ member }) => formOf(member),
    // Both refusals come before the first write, so a refused form leaves the member unchanged.
    PUT: ({ body, member, platform }) => {
      // The form is flat but is stored in two places: the address goes to `member.profile`, the
      // person's fields to the member. The email is taken out so that it can't be written along
      // with them.
      const { address_line_1, address_line_2, city, email: typed, state, zipcode, ...person } = body as ProfileFormRecord
      // Lower case makes the checks below ignore a difference in capitals.
      const email = typed?.toLowerCase()
      if (person.phone?.endsWith('0000')) throw new Refusal(400, { data: { phone: ['This number can not be reached.'] } })
      if (email && isTaken(platform, email, member)) throw new Refusal(400, { data: { email: ['This email is taken.'] } })
      // Fields the form leaves out keep the member's present values.
      const { first_name, middle_name, last_name, date_of_birth } = { ...member, ...person }
      // An unknown gender letter keeps the present gender. A phone number without a plus gets the
      // country code, so 2055551234 becomes +12055551234, and one that starts with a plus stays as
      // it is.
      Object.assign(member, {
        first_name, middle_name, last_name, date_of_birth, gender: GENDERS[person.gender!] ?? member.gender,
        phone: person.phone ? person.phone.replace(/^(?!\+)\D*/, '+1') : member.phone,
      })
      Object.assign(member.profile, { address_line_1, address_line_2, city, state, zipcode })
      // The email address changes once the link in the confirmation email is opened.
      if (email && email !== member.email) Object.assign(platform.kept, { newEmail: { member, email }, isEmailConfirmed: false })
      return formOf(member)
    },
  },
  'email_update.verify': {
    // The token must be `ok`, and the link works once: the flag set here refuses a second opening
    // until `update_profile` stores another change.
    POST: ({ ids: [, token], platform }) => {
      const change = platform.kept.newEmail as { member: SampleMember, email: string } | undefined
      // Somebody may have registered with the new address meanwhile.
      const isLate = !!platform.kept.isEmailConfirmed || (!!change && isTaken(platform, change.email, change.member))
      if (token !== 'ok' || isLate) throw new Refusal(400, { data: { error: ['This link is not valid or has expired.'] } })
      platform.kept.isEmailConfirmed = true
      // With no change waiting, the link is still accepted and the email stays the same.
      if (change) change.member.email = change.email
    },
  },
  update_profile_image: {
    // A request without a photo is accepted and keeps the present one.
    POST: ({ body, member }) => { if (body.profile_photo) member.photo = String(body.profile_photo) },
  },
  update_client_data_sharing_settings: {
    // Stored in `member.profile`, where it overrides the `true` that `profileOf` starts from.
    PUT: ({ body, member }) => { member.profile.is_data_shared_with_client = !!body.is_data_shared_with_client },
  },
  client_document: {
    // The address is empty until a signature for the asked type has been posted.
    GET: ({ member, platform, query }) => ({
      document: documentsOf(platform, member)[query.document_type!] ? documentAddress('Commitment Form') : '',
    }),
    POST: ({ body, member, platform }) => {
      // Here the error is at the top level, not inside `data` as in the profile form's refusals.
      if (!body.signature) throw new Refusal(400, { signature: ['This field is required.'] })
      documentsOf(platform, member)[String(body.document_type)] = body.signature
      member.session.is_commitment_form_filled = true
    },
  },
  complete_demo: { POST: (asked) => doneAt(asked, '/demo/') },
  rollback_demo_account: { POST: () => ({}) },
  share_via_email: { POST: () => ({}) },
}
