import type { SampleMember } from '../members'
import { Refusal } from '../platform'
import type { Handlers } from '../platform'

const profileOf = (member: SampleMember): MemberProfile => ({
  id: 1,
  user: {
    first_name: member.first_name, middle_name: '', last_name: member.last_name, date_of_birth: member.date_of_birth,
    age: new Date().getFullYear() - Number(member.date_of_birth.slice(0, 4)), gender: member.gender,
    gender_code: member.gender[0], phone: '+12025550164', profile_pic: '', language: 'en',
  },
  address_line_1: '12 Cedar Lane', address_line_2: '', city: 'Birmingham', state: 'AL', zipcode: '35203',
  has_member_plan: true, has_company_plan: false, future_insurance_available: false, plan_name: 'Orvia Choice PPO',
  current_plans: [{ id: 5, plan_name: 'Orvia Choice PPO', plan_benefit_file: '' }],
  member_payor: null, is_admin_impersonation: false, client_company_name: 'Orvia Health', client_slug: 'orvia',
  external_service_ids: {}, is_data_shared_with_client: true, display_sensitive_data: true,
  accepted_terms: member.session.accepted_terms ?? true, accepted_client_terms: member.session.accepted_terms ?? true,
  accept_new_terms: null,
  ...member.profile,
})

/** What the member signed, by kind of document. */
const documentsOf = (kept: Record<string, unknown>, member: SampleMember) =>
  (kept[`documents-${member.name}`] ??= {}) as Record<string, unknown>

export const profile: Handlers = {
  profile: { GET: ({ member }) => profileOf(member) },
  change_language: {
    PUT: ({ body, member }) => { member.profile.user = { ...profileOf(member).user, language: String(body.language) } },
  },
  update_profile_image: { POST: () => ({}) },
  update_client_data_sharing_settings: {
    PUT: ({ body, member }) => { member.profile.is_data_shared_with_client = !!body.is_data_shared_with_client },
  },
  client_document: {
    // What was signed comes back as a document.
    GET: ({ member, platform, query }) => ({
      document: documentsOf(platform.kept, member)[query.document_type!] ? '/images/velmont_vaccine.pdf' : '',
    }),
    POST: ({ body, member, platform }) => {
      if (!body.signature) throw new Refusal(400, { signature: ['This field is required.'] })
      documentsOf(platform.kept, member)[String(body.document_type)] = body.signature
      member.session.is_commitment_form_filled = true
    },
  },
  complete_demo: { POST: () => ({}) },
  rollback_demo_account: { POST: () => ({}) },
  'mychart.status_check': { POST: ({ member }) => { if (member.name === 'chart') throw new Refusal(400, {}) } },
  share_via_email: { POST: () => ({}) },
}
