/*
 * Leads the member through up to three pages of questions before the portal's credentials are
 * entered. `page` holds the position: page 1 asks about an account, page 2 offers help and page 3
 * offers a chat or a call. Answers that need no help go straight to `enterCredentials`, which
 * passes the connection params on, while `cancel`, or going back from page 1, asks for
 * confirmation in `leave`.
 */
import { reactive } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { pageOpens } from '@/core/guard/pathOpens'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { after } from '@/core/timers'
import { backToStart, idsOf } from '../recordsFlow'

/**
 * These texts end in a space because the answer is appended to them, as in "Clicked Yes".
 */
const ACCOUNT = 'Providers - Medical Records - Great! Now, do you have a portal account set up for this provider or location? - Clicked '
const HELP = 'Providers - Connect to Doctor Portal - Would you like us to help you set up a portal account? - Clicked '
const CHAT = 'Providers - Connect to Doctor Portal - Awesome – so, let’s chat, shall we? - Clicked '
const CHAT_OPENS = 3_000

/** Asks whether the member has an account at the portal, and offers help to members who have none. */
export function MRCWalkthroughCtrl({ commonUtils, imageCache, loginFactory, mixPanelService }: Services, { params }: ScreenInputs) {
  const {
    affectedConnections, allAffectedConnections, connectionList, isFacility, isMoreConnections, isProviderCredentialsFlow, portalName, providerId,
  } = params
  // Goes along with tracked events and also to the refusal dialog in `leave`.
  const properties = { providerId, affectedMemberConnections: idsOf(affectedConnections), isFacility, name: portalName }
  const track = (event: string) => mixPanelService.trackEvent(event, properties)

  const mayCall = pageOpens('support_schedule_call')
  /** The chat is opening, so further clicks are ignored until the button changes. */
  let isChatOpen = false
  const vm = reactive({
    page: 1 as 1 | 2 | 3, mayCall,
    portalName: isProviderCredentialsFlow ? undefined : portalName as string | null,
    /** The chat has opened, so its button now leads on to the credentials. */
    isHelped: false,
    hasAccount(answer: 'Yes' | 'No') {
      track(ACCOUNT + answer)
      // Without calls and live chat, there is no help to offer.
      if (answer === 'Yes' || !mayCall && Orvia.rootScope.liveChatDisabled) enterCredentials()
      else vm.page = 2
    },
    wantsHelp(answer: 'Yes' | 'No') {
      track(HELP + answer)
      if (answer === 'No') enterCredentials()
      else vm.page = 3
    },
    // The button has two jobs. The first click opens the chat, and clicks before `CHAT_OPENS` has
    // passed do nothing. After that `isHelped` is set, and the next click ends the chat and moves
    // on to the credentials.
    chat() {
      if (vm.isHelped) {
        loginFactory.endChat()
        return enterCredentials()
      }
      if (isChatOpen) return
      isChatOpen = true
      loginFactory.liveChat(`${CHAT}Chat with an Agent`, properties)
      after(CHAT_OPENS, () => { vm.isHelped = true })
    },
    call() {
      mixPanelService.trackEvent(`${CHAT}I'd rather schedule a call`)
      void openPage('support_schedule_call', { skipPageEvent: true })
    },
    cancel() {
      track(`${vm.page === 1 ? ACCOUNT : HELP}Cancel`)
      void leave()
    },
    // Steps from 3 to 2 to 1, and from there out of the walkthrough.
    goBack() {
      if (vm.page === 1) void leave()
      else vm.page = vm.page === 3 ? 2 : 1
    },
  })
  backBySteps(() => vm.page === 1, vm.goBack)
  imageCache.precache(OV_CONSTANTS.images.portal_chat)

  function enterCredentials() {
    void openPage('provide_portal_credential', {
      connectionList, providerId, allAffectedConnections, affectedConnections, isMoreConnections, isFacility,
    })
  }
  async function leave() {
    // A dialog whose result rejects counts as a no, so the member stays on the page.
    const isSure = await commonUtils.medicalConnectionRefusalInfo(properties).result.catch(() => false)
    if (isSure) backToStart('dashboard', { avoidPromptLogin: true })
  }
  return vm
}
export type MRCWalkthroughCtrl = ReturnType<typeof MRCWalkthroughCtrl>
