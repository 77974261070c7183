/*
 * Shows the terms of service and the privacy policy as two steps of one screen. `position` picks
 * the current document, and the texts, the summary and the names of tracked events all follow from
 * it. Confirming the first step only moves on; confirming the second sends one acceptance for both
 * and leaves the screen. Declining opens a dialog that decides about signing out.
 */
import { computed, reactive, ref, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { invitationIn } from '@/core/guard/invitation'
import { leadBack, leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { TemplateKey } from '@/core/routes'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { legalDay } from '@/shared/legal_document/legalDocCtrl'
import { LegalUpdateConfirmationCtrl } from './LegalUpdateConfirmationCtrl'

const { images, templateUrls, THEME_NAME: { BROOKHALE, ORVIA, PENDRA } } = OV_CONSTANTS

interface Screen {
  title: string
  text: string
  image: string
  content: TemplateKey
  summaries: Partial<Record<string, TemplateKey>> & { default: TemplateKey }
}

/**
 * The order matters: the index is both the step and the `screenId` of the address. Titles also
 * become part of event names, such as "New Privacy Policy Accepted".
 */
const screens: Screen[] = [
  {
    title: 'Terms of Service',
    text: 'As of [[date]], our Terms of Service have changed. But our commitment to your privacy and security remains the same. We’ve described the key takeaways for you here, and encourage you to read the entire policy.',
    image: images.contract_img,
    content: 'termsOfServiceContent',
    summaries: {
      [BROOKHALE]: 'termsOfServiceChangeSummaryBrookhale', [PENDRA]: 'termsOfServiceChangeSummaryPendra',
      default: 'termsOfServiceChangeSummary',
    },
  },
  {
    title: 'Privacy Policy',
    text: 'As of [[date]], our Privacy Policy has changed. Please know, the privacy and security of your data remains our top priority. The key takeaways are highlighted here, and we encourage you to read the entire policy.',
    image: images.locked_folder,
    content: 'privacyPolicyContent',
    summaries: {
      [BROOKHALE]: 'privacyPolicyChangeSummaryBrookhale', [PENDRA]: 'privacyPolicyChangeSummaryPendra',
      default: 'privacyPolicyChangeSummary',
    },
  },
]

/** New terms and a new privacy policy, which members accept one after the other before they go on. */
export function legalDocumentsUpdateCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, kinfoldService, mixPanelService, modalService, profileService } = services
  // A missing `screenId` gives NaN, which is no index of `screens`, so the screen starts at 0.
  // With 1 the privacy policy opens for reading, while 2 is ignored like a missing one.
  const asked = Number(params.screenId)
  /** Only for reading if the address has `screenId`, or for helpers, who can't accept in the member's name. */
  const isForReading = asked in screens || !kinfoldService.isOriginalUser()
  const position = ref(asked in screens ? asked : 0)

  const vm = reactive({
    position,
    isForReading,
    currentScreen: computed(() => {
      const { summaries, text, ...screen } = screens[position.value]!
      // A missing or unreadable date falls back to today, so the text never shows an invalid one.
      // The date's pattern is translated too, as its order differs between languages.
      const given = params.effectiveDate ? legalDay(String(params.effectiveDate)) : moment()
      const date = (given.isValid() ? given : moment()).format(translate('MMMM DD, YYYY'))
      return {
        ...screen, text: translate(text, { date }), summary: summaries[THEME_CONSTANTS.APP_PORTAL] ?? summaries.default,
      }
    }),
    appName: computed(() => {
      // The empty default keeps `toLowerCase` from failing while no company name is set.
      const name = Orvia.rootScope.parentCompanyName ?? ''
      return THEME_CONSTANTS.APP_PORTAL === ORVIA ? name.toLowerCase() : name
    }),
    accepting: sending(() => translateMarkup('An error occurred while fetching data. Please contact us at [[email]].'), { mayRepeat: true }),
    confirm, decline,
    goBack: () => { void leadBack('dashboard') },
  })
  const track = (deed: string) => mixPanelService.trackEvent(`New ${screens[position.value]!.title} ${deed}`)

  // Tracks before moving on, because `track` reads the title at the current position. Nothing is
  // sent to the platform at the first step.
  function confirm() {
    track('Accepted')
    if (position.value === 0) position.value = 1
    else void accept()
  }

  const accept = () => vm.accepting.send(async () => {
    // Keeps a refusal as a value instead of throwing, so that the profile can be read before
    // deciding. The wrapping object makes it count even if the error itself is empty.
    const refusal = await profileService.acceptTermsAndCondition({
      accept_new_tos_pp: true, applicableNewPolicyTriggerId: params.applicableNewPolicyTriggerId,
    }).then(() => undefined, (error: unknown) => ({ error }))
    // The fresh profile settles what a refusal means. If it has no `effective_date` left under
    // `accept_new_terms`, the documents count as accepted and the screen is left as after a
    // success. If the profile can't be read, the refusal stands; after a successful acceptance, a
    // failed refresh is ignored.
    const profile = await profileService.refreshProfileCache().catch(() => undefined)
    // The platform also refuses documents that are accepted already, in
    // another tab or by a try whose answer was lost. That is no failure.
    if (refusal && (!profile || profile.accept_new_terms?.effective_date)) throw refusal.error
  }, () => {
    // An invitation that was interrupted by this screen continues on its own page with its
    // parameters. Any other wanted screen gives way to the dashboard.
    const { back, params: wanted } = readWayBack()
    const invitation = invitationIn(back, wanted)
    return leaveFor(invitation ? 'kinfold' : 'dashboard', invitation, { replace: true })
  })

  // Changes nothing on the platform by itself: members who dismiss the dialog are still on this
  // screen and can accept.
  function decline() {
    track('Declined')
    modalService.open({ templateUrl: templateUrls.legalUpdateConfirmationModal, controller: LegalUpdateConfirmationCtrl })
  }

  // After a change of language both documents have to be read again.
  if (!isForReading) {
    // Screens opened for reading keep their document, so they don't watch the language. Elsewhere
    // the failure is cleared as well, since it belongs to a try from the second step.
    watch(commonUtils.getCurrentLanguageCode, () => {
      position.value = 0
      vm.accepting.failure = undefined
    })
  }
  return vm
}
export type legalDocumentsUpdateCtrl = ReturnType<typeof legalDocumentsUpdateCtrl>
