import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import moment from '@/core/texts/moment'
import { getCurrentOrProposedLanguage, translate } from '@/core/texts/texts'
import { translationStorage } from '@/core/texts/translationStorage'

// The app imports these itself. Views from outside packages expect them as services.
const byName = {
  configConstant, moment, OV_CONSTANTS, translationStorage,
  $translate: { getCurrentOrProposedLanguage, instant: translate },
}
const register = Orvia.service as (name: string, make: () => unknown) => void
for (const [name, value] of Object.entries(byName)) register(name, () => value)

// The app takes these addresses from its environment; views from outside packages, from the constants.
const { DODIRU_CONNECT_URL, GEOCODER_URL, LIFEWORKS_RETURN_URL } = configConstant
Object.assign(OV_CONSTANTS, { GOOGLE_API_URL: `${GEOCODER_URL}?address=` })
Object.assign(OV_CONSTANTS.LIFEWORKS, { SSO_REPLACE_URL: LIFEWORKS_RETURN_URL, SSO_REPLACE_URL_SANDBOX: LIFEWORKS_RETURN_URL })
Object.assign(OV_CONSTANTS.APIUrls.externalEndPoints, {
  google_geocode: GEOCODER_URL, human_api_redirection_url_base: DODIRU_CONNECT_URL,
})
