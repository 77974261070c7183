import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { endsSession } from '@/core/rest/endsSession'
import type { ScreenInputs } from '@/core/screens'
import { inDoubt, isLost, sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { returnTo } from '@/modules/settings/insurance/returnTo'
import { saidHere } from '@/shared/commonUtils/errors/expectedStatuses'

const { images } = OV_CONSTANTS
const TROUBLE = 'Oops! We are having trouble connecting to your health insurance.'

/** Shows members who return from a connection hub whether their insurer is connected. */
export function CoffeePageCtrl({ insurancePayorsService, profileService }: Services, { params }: ScreenInputs) {
  const { payor, status_code } = params
  const trouble = (error: ApiError) => isLost(error) ? inDoubt() : translate(TROUBLE)
  /** Reports the connection to the platform, which then collects the claims. The hub doesn't report it. */
  const connecting = sending((error) => endsSession(error) ? undefined : trouble(error), { outcomes: saidHere(trouble) })
  Orvia.rootScope.pageTitle = translate('Claims')
  const again = { button: 'Try Again', goOn: () => void returnTo('add_insurance_plan', { replace: true }) }

  switch (status_code) {
    case 'success':
      // Ignores a link that this member's own sign-in didn't lead to.
      if (payor && !insurancePayorsService.isOwnSignIn(String(payor))) return void leadOn('dashboard')
      if (payor) {
        void connecting.send(async () => {
          await insurancePayorsService.bringAnswer(
            { code: '', state: String(payor) }, () => insurancePayorsService.createOAuthConnection(Number(payor)))
          profileService.refreshProfileCache().catch(() => {})
        })
      }
      return {
        connecting,
        image: images.teaCup, button: 'Got It', goOn: () => void leadOn('dashboard'),
        // A getter, as `parentCompanyName` may still be loading: the way back from the hub restarts the app.
        get lines() {
          return [
            translate('Your information is now transferring to [[parentCompany]].', { parentCompany: Orvia.rootScope.parentCompanyName }),
            translate('We will notify you once this process is complete.'),
          ]
        },
      }
    case 'error':
    case 'failed':
      return { ...again, image: images.errorStatus, lines: [translate(TROUBLE), translate('Please re-try connecting your account.')] }
    case 'cancelled':
      return {
        ...again, image: images.locked_folder,
        lines: [translate(TROUBLE), translate('Please re-try connecting your account and select "Authorize".')],
      }
    default:
      void leadOn('dashboard')
  }
}
export type CoffeePageCtrl = ReturnType<typeof CoffeePageCtrl>
