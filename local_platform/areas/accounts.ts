import { OV_CONSTANTS } from '@/core/constants'
import { Refusal, Whole } from '../platform'
import type { Handlers } from '../platform'

export const accounts: Handlers = {
  anonymous_settings: { GET: () => ({ app_name: 'Orvia', parent_company_name: 'Orvia Health', support_email: 'support@orvia.example' }) },
  login: {
    POST: ({ body, platform }) => {
      const member = platform.members.find(({ email }) => email === body.username)
      if (!member) throw new Refusal(400)
      const auth_token = platform.signIn(member)
      const data = {
        auth_token, uuid: member.name, email: member.email, first_name: member.first_name, last_name: member.last_name,
        is_original_user: true, accepted_terms: true, insurance_portal_data: {},
        onboarding_step_completed: OV_CONSTANTS.ONBOARDING_STEPS.MAIN_MENU_INTRO_COMPLETED,
      }
      return new Whole({ auth_token, data })
    },
  },
  logout: { GET: () => ({}) },
  profile: { GET: () => ({ accepted_terms: true }) },
  member_settings: { GET: () => ({}) },
  client_features: { GET: () => ({}) },
  client_configurations: { GET: () => ({}) },
  kinfold_permissions: { GET: () => ({ has_complete_access: true, notification_section_access: true, normal_sections: [] }) },
}
