/*
 * Answers the requests about patient portals: which ones a member has, why and how one is removed,
 * and the survey for members who refuse to connect their records. The portal lists start from
 * samples, are kept on the platform by member name, and are replaced for that member when a
 * connection is dismissed, so later reads show the change. A second kept value, a set of text
 * keys, remembers which surveys were answered.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { PORTAL_LISTS } from '@/modules/my_doctors/portals'
import type { Portal, PortalDoctorList, RefusalQuestion, RemovalReason } from '@/modules/my_doctors/portals'
import type { SampleMember } from '../members'
import { Refusal } from '../platform'
import type { Handlers, Platform } from '../platform'
import { physicians, practices, shownAddress, shownName } from '../world'

const { PORTAL_REQUEST_STATUSES: STATUS } = OV_CONSTANTS

/**
 * The connection id is derived from the portal's id, so portal 4 has connection 40. Dismissals
 * name connections, not portals. `special` is spread last and can replace any of the defaults.
 */
const portal = (id: number, name: string, request_status: number, special: Partial<Portal> = {}): Portal => ({
  id, name, request_status, physician_names: [], practice_names: [], is_labs_only_portal: false,
  affected_member_connections: [id * 10], ...special,
})

/** What the platform has found out about the records of some members. */
const found = (): Record<string, Partial<PortalDoctorList>> => ({
  rosa: {
    credentials_required_portals: [
      portal(1, 'Harborview Patient Portal', STATUS.TWO, { physician_names: [physicians.ortiz, physicians.whitaker].map(shownName) }),
      portal(2, 'Elm Street Health Online', STATUS.TWO, { practice_names: [practices.elmStreet.name] }),
    ],
    practice_pending_on_cx: [
      portal(3, 'Unknown portal', STATUS.ONE, {
        unknown_organization: true, physician_name_address: [[shownName(physicians.falk), shownAddress(practices.dermatology)]],
      }),
    ],
    wrong_credentials_portals: [
      portal(4, 'Bayside Cardiology Portal', STATUS.FOUR, { physician_names: [shownName(physicians.rahimi)] }),
    ],
    connected_portals: [portal(5, practices.laboratory.name, STATUS.THREE, { is_labs_only_portal: true })],
  },
  will: {
    wrong_credentials_portals: [
      portal(4, 'Bayside Cardiology Portal', STATUS.FOUR, { physician_names: [shownName(physicians.rahimi)] }),
    ],
  },
  uma: {
    unsupported_portals: [portal(6, 'Old Mill Clinic Portal', STATUS.FIVE, { physician_names: [shownName(physicians.sloan)] })],
  },
})

/**
 * The samples are made on the first request only. After that the kept object is used, or dismissed
 * portals would come back.
 */
const portalsOf = ({ kept }: Platform, { name }: SampleMember): PortalDoctorList => {
  const all = (kept.portals ??= found()) as Record<string, Partial<PortalDoctorList>>
  // Every list starts out empty and the member's own lists go on top, so a member without samples
  // still gets the complete set of lists.
  return { ...Object.fromEntries(PORTAL_LISTS.map((list) => [list, []])), ...all[name] } as PortalDoctorList
}

/**
 * Drops a portal from whichever list holds it if any of its connections is named. With [40], Rosa
 * loses portal 4, while Will keeps his, as only the entry under the member's own name is replaced.
 */
function disconnect(platform: Platform, member: SampleMember, connections: number[]) {
  const left = Object.entries(portalsOf(platform, member)).map(([list, portals]) => [
    list, portals.filter((one) => !one.affected_member_connections.some((id) => connections.includes(id))),
  ])
  ;(platform.kept.portals as Record<string, unknown>)[member.name] = Object.fromEntries(left)
}

const removalReasons: RemovalReason[] = [
  { id: 1, text: 'I no longer see this provider' },
  { id: 2, text: 'I do not have an account at this portal' },
  { id: 3, text: 'Other', extra_info_required: true },
]

const refusalQuestions: RefusalQuestion[] = [{
  id: 1, text: 'Why don’t you want to connect your records?',
  options: [
    { id: 11, text: 'I worry about my privacy' },
    { id: 12, text: 'I don’t have the time right now' },
    { id: 13, text: 'Another reason', extra_info_required: true },
  ],
}]
const answeredSurveys = ({ kept }: Platform) => (kept.answeredSurveys ??= new Set()) as Set<string>
/**
 * Reading gets the physician or practice from the query and saving gets it from the body. `String`
 * gives 12 and '12' the same key.
 */
const surveyAbout = (member: SampleMember, survey = '', { physician, practice }: Record<string, unknown>) =>
  [member.name, survey, String(physician ?? practice)].join('/')

export const doctors: Handlers = {
  portal_doctor_list: { GET: ({ member, platform }) => portalsOf(platform, member) },
  mark_portal_seen: { POST: () => ({}) },
  medical_connection_remove_reasons: { GET: () => removalReasons },
  dismiss_member_connection: {
    POST: ({ body, member, platform }) => {
      // The id is compared without conversion, so it has to arrive as a number. Reason 3 also
      // needs a text in `other`. Both are checked before anything is disconnected.
      const reason = removalReasons.find(({ id }) => id === body.reason_id)
      if (!reason || (reason.extra_info_required && !body.other)) {
        throw new Refusal(400, { reason_id: ['Tell us your reason.'] })
      }
      disconnect(platform, member, body.member_connection_ids as number[])
    },
  },
  member_connection_interest: { POST: () => ({}) },
  medical_record_connection_refusal_survey: {
    GET: ({ ids, member, platform, query }) => ({
      is_survey_completed: answeredSurveys(platform).has(surveyAbout(member, ids[0], query)),
      refusal_survey: refusalQuestions,
    }),
    // Only the fact that the survey was answered is kept, not the answers.
    PUT: ({ body, ids, member, platform }) => { answeredSurveys(platform).add(surveyAbout(member, ids[0], body)) },
  },
}
