import { OV_CONSTANTS } from '@/core/constants'
import type { KinfoldPermissionSet, KinfoldSwitchChoice } from '@/modules/kinfold/kinfoldMember'
import { Refusal } from '../platform'
import type { Asked, Handlers, Platform } from '../platform'
import { ageOf } from '../world'
import { signedIn } from './accounts'

const { KINFOLD_INVITE_STATUS, KINFOLD_MEMBER_STATUS: STATUS } = OV_CONSTANTS
const everything: KinfoldPermissionSet = { has_complete_access: true, notification_section_access: true, normal_sections: [] }

interface Relation extends Pick<KinfoldSwitchChoice, 'relationship' | 'relation_category' | 'show_birthday_modal'> { status?: string }
const relations: Record<string, Relation> = {
  alma: { relationship: 'self', relation_category: '' },
  ben: { relationship: 'son', relation_category: 'Children' },
  cora: { relationship: 'mother', relation_category: 'Parents' },
  dan: { relationship: 'brother', relation_category: 'Siblings', status: STATUS.DELEGATED },
  eve: { relationship: 'sister', relation_category: 'Siblings' },
  flo: { relationship: 'aunt', relation_category: 'Extended Family' },
  ira: { relationship: 'uncle', relation_category: 'Extended Family' },
  gil: { relationship: 'son', relation_category: 'Children' },
  hal: { relationship: 'cousin', relation_category: 'Extended Family', status: KINFOLD_INVITE_STATUS.PENDING },

  gwen: { relationship: 'self', relation_category: '' },
  // Old enough for an account of her own, which isn't hers yet.
  iris: {
    relationship: 'daughter', relation_category: 'Children', status: KINFOLD_INVITE_STATUS.PENDING_TRANSFER, show_birthday_modal: true,
  },
  paul: { relationship: 'husband', relation_category: 'Spouse' },
}

/** The platform's own words come in the member's language. */
const SPANISH: Record<string, string> = {
  son: 'hijo', mother: 'madre', brother: 'hermano', sister: 'hermana', aunt: 'tía', uncle: 'tío', cousin: 'primo',
  daughter: 'hija', husband: 'esposo',
}

const switched = (platform: Platform) => (platform.kept.switched ??= new Set(['cora'])) as Set<string>

const birthdaysSeen = (platform: Platform) => (platform.kept.birthdaysSeen ??= new Set()) as Set<string>
const familyOf = ({ member, platform }: Asked) => member.family ? platform.members.filter((one) => one.family === member.family) : [member]

/** The same list, the signed-in owner first, for every token of a family. */
const switchChoices = (asked: Asked): KinfoldSwitchChoice[] => {
  const { headers, platform } = asked
  const words = headers['accept-language']?.startsWith('es') ? SPANISH : {}
  return familyOf(asked).map((one, index) => ({
    id: index + 1, username: one.name, display_text: `${one.first_name} ${one.last_name}`, email: one.email,
    relationship: 'self', relation_category: '', status: STATUS.ACTIVE, age: ageOf(one), gender: one.gender,
    gender_code: one.gender[0], invitee_first_name: one.first_name, invitee_last_name: one.last_name,
    invitee_date_of_birth: one.date_of_birth, kinfold_invitee_id: 100 + index,
    invitee_switched: switched(platform).has(one.name), ...relations[one.name],
  })).map((one) => ({
    ...one, relationship: words[one.relationship] ?? one.relationship,
    show_birthday_modal: one.show_birthday_modal && !birthdaysSeen(platform).has(one.username),
  }))
}

export const kinfold: Handlers = {
  kinfold_permissions: { GET: ({ member }) => member.rights ?? everything },
  kinfold_switch_choices: { GET: switchChoices },
  kinfold_family_invite_list: {
    GET: ({ member }) => member.name === 'kin' ? [
      { id: 9, inviter_first_name: 'Ada', relationship: 'sister' },
      { id: 10, inviter_first_name: 'Tom', relationship: 'brother' },
    ] : [],
  },
  kinfold_birthday_modal: {
    PUT: (asked) => { birthdaysSeen(asked.platform).add(familyOf(asked)[Number(asked.ids[0]) - 1]!.name) },
  },
  kf_duplicate_alert: { GET: () => ({ duplicate_kinfold: null }) },
  kinfold_switch: {
    POST: ({ body, member, platform }) => {
      const next = platform.members.find(({ name, family }) => name === body.username && !!family && family === member.family)
      if (!next) throw new Refusal(400, { detail: 'You can not act for this member.' })
      if (next.name === 'gil') throw new Refusal(430, { detail: 'This account is locked for now.' })
      switched(platform).add(next.name)
      return signedIn(platform, next, { is_original_user: relations[next.name]?.relationship === 'self' })
    },
  },
}
