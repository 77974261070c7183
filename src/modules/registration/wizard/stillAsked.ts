import { inBrowser } from '@/core/storage/stored'

/** What a new member is still to be asked once the terms are accepted, and where they go then. */
export const stillAsked = inBrowser<{
  display_commitment_form: boolean, display_share_data_with_client_toggle: boolean, isMyChartEnabled: boolean,
  isSSOFlow: boolean, wanted: { next?: string, params?: string },
}>('registration_questions', 'signedIn')
