/*
 * Builds the view model of a telemedicine partner's page. Loading first awaits a possible virtual
 * health redirection, then reads settings and profile, and either leads on to the doctors list or
 * combines the partner's record with its texts, translated. The actions register and consult take
 * that same record and open its addresses. DialCare differs: it offers no registration, and its
 * address comes from a login request.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { openAddress, openAddressOnceKnown } from '@/core/native/openAddress'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { TelemedicinePartner } from '@/core/settings/records'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'

/**
 * The name static is reserved in modules, hence ownPage. The three slugs serve both as keys of
 * PARTNERS and for comparison with the partner's name.
 */
const {
  CLIENT_SLUGS, images, TALK_TO_DOCTOR_REDIRECT: { CALLADOC, DIALCARE, MD_LIVE }, TALK_TO_DOCTOR_SEARCH_MIXPANEL_TEXT,
  TELADOC_SLUG_NAME_MAP: { calladoc, dialcare, mdlive, static: ownPage },
} = OV_CONSTANTS

/**
 * The texts stay untranslated here; activation may hold placeholders in double square brackets,
 * which are filled in when the page loads.
 */
interface Partner {
  /**
   * Empty only for TELADOC, which then sends no tracking event and gets 'Teladoc' as its logo text
   * and 'teladoc-' as its id prefix.
   */
  type: string
  logo: string
  /** Shows beside a logo that doesn't include the name. */
  name?: string
  main: string
  activation: string
  schedule: string
}
/**
 * The undefined in the type makes a lookup by an unknown name need a fallback.
 */
const PARTNERS: Record<string, Partner | undefined> = {
  [mdlive]: {
    type: 'MD Live', logo: images[MD_LIVE.logo],
    main: 'Did you know you have access to MDLIVE as part of your benefits at no cost to you? Consult with a board-certified doctor by phone, secure video, or MDLIVE App - 24/7 - who can diagnose and treat many common illnesses. Your family members are also eligible, and that includes pediatrics.',
    activation: 'To access and schedule your MDLIVE consult, you first need to activate your account.',
    schedule: 'Once you activate your MDLIVE account, you can schedule a consult. The average wait time is less than 10 minutes to see a state-licensed, board-certified physician.',
  },
  [dialcare]: {
    type: 'Dial Care', logo: images[DIALCARE.logo], name: 'DialCare',
    main: 'Did you know you have access to DialCare as part of your benefits at no cost to you? Consult with a board-certified doctor by phone, secure video, or DialCare App - 24/7 - who can diagnose and treat many common illnesses. Your covered family members are also eligible and that includes pediatrics.',
    activation: 'To access and schedule your DialCare consult, simply select Schedule Consult below and you\'ll be automatically logged into your account.',
    schedule: 'The average wait time is less than 10 minutes to see a state-licensed, certified physician.',
  },
  [calladoc]: {
    type: 'Call A Doc', logo: images[CALLADOC.logo], name: '24/7 Call A Doc',
    main: 'Did you know you have access to 24/7 Call A Doc as part of your benefits at no cost to you? Consult with a board-certified doctor by phone or secure video who can diagnose and treat many common illnesses. Quillon employees and dependents on the health plan are also eligible.',
    activation: 'Please register first: online on the partner’s activation page, by choosing “Activate Your Account”, or with a representative by phone at [[phoneNumberText]].',
    schedule: 'Once you register your 24/7 Call A Doc account, you can schedule a consult. Once scheduled, a state-licensed, board certified physician will contact you shortly.',
  },
}
/**
 * Used for a partner whose name is missing or has no entry in PARTNERS.
 */
const TELADOC: Partner = {
  type: '', logo: images.teleDocAdLogo,
  main: 'Did you know you have unlimited access to Teladoc as part of your benefits at no cost to you ? Teladoc connects you to board-certified doctor in minutes - anytime, anywhere - who can diagnose and treat many common illnesses via phone or video.',
  activation: 'Please register first. Choose “No, I don\'t know my username” and name [[company]] as your employer.',
  schedule: 'Once you have registered for Teladoc, you can schedule a consult and see a doctor within 15 minutes.',
}
/**
 * Replaces the main text for one client; unlike the standard one it doesn't promise "at no cost to
 * you".
 */
const MDLIVE_WITH_COST = 'Did you know you have access to MDLIVE as part of your benefits? Consult with a board-certified doctor by phone, secure video, or MDLIVE App - 24/7 - who can diagnose and treat many common illnesses. Your family members are also eligible, and that includes pediatrics.'
const MDLIVE_WITH_ID = 'To access and schedule your MDLIVE consult, you first need to activate your account. You’ll need your member ID from your benefits administrator.'

/** The telemedicine partner's page. Most members are redirected to their programs or providers. */
export function teladocRedirectCtrl(services: Services) {
  const { commonUtils, doctorsService, dynamicSettingsService, mixPanelService, profileService, virtualHealthService } = services
  const here = whileHere()
  const title = commonUtils.getTranslatedTitle('teladoc_redirect')
  const open = (address?: string) => { openAddress(address, '_system') }

  const page = loading(async () => {
    // Comes before the settings are read, since a member who is redirected needs none of this
    // page.
    await here(virtualHealthService.handleVirtualHealthRedirection())
    // A failed profile only costs the wording for particular clients, so it becomes undefined.
    // Failed settings make the loading fail, as the partner is unknown without them.
    const [settings, profile] = await here(Promise.all([
      dynamicSettingsService.memberDynamicSettings(), profileService.getProfile().catch(() => undefined),
    ]))
    const partner = settings.client_info?.telemedicine_partner
    // Also covers a missing partner. The loader then returns undefined, so there is no content to
    // show.
    if (partner?.integration_type !== ownPage) return void leadOn('doctors_list')
    // The rest pattern makes words a new object, so the replacements below don't change the shared
    // entries.
    const { type, logo, name, ...words } = PARTNERS[partner.name ?? ''] ?? TELADOC
    if (type) mixPanelService.trackEvent(TALK_TO_DOCTOR_SEARCH_MIXPANEL_TEXT, { type })
    if (partner.name === mdlive && profile?.client_slug === CLIENT_SLUGS.WEXBURY) words.main = MDLIVE_WITH_COST
    if (partner.name === mdlive && profile?.client_slug === CLIENT_SLUGS.CORWEN) words.activation = MDLIVE_WITH_ID
    // Wait for a redirect, so that this page doesn't show before it.
    await here(Promise.resolve(router.globals.transition?.promise).catch(() => {}))
    // An empty companyName falls back to the client's display name too, because of || instead of
    // ??.
    const values = { phoneNumberText: partner.phone_text, company: Orvia.rootScope.companyName || settings.client_info?.display_name }
    // With a separate name beside the logo the logo text is empty, as for DialCare; MDLIVE gets
    // 'MD Live'.
    return {
      partner, name, logo, logoText: name ? '' : type || 'Teladoc', idPrefix: type ? '' : 'teladoc-',
      mayRegister: partner.name !== dialcare,
      main: translate(words.main), activation: translate(words.activation, values), schedule: translate(words.schedule),
    }
  })

  const vm = reactive({
    title, page, isBack: !!readWayBack().back, isBusy: false,
    register: ({ account_url }: TelemedicinePartner) => open(account_url),
    consult,
  })

  async function consult({ consultation_url, name }: TelemedicinePartner) {
    // Other partners have a fixed address in their record. DialCare's has to be requested first,
    // so the page is busy meanwhile.
    if (name !== dialcare) return open(consultation_url)
    vm.isBusy = true
    // Takes the promise of the address, not the address itself. A failed login is caught here and
    // opens the error page, so the code still goes on to clear isBusy.
    await here(openAddressOnceKnown(doctorsService.clientSSOLogin().then(({ redirection_url }) => redirection_url)))
      .catch(() => openPage('telemedicine_partner_error', { previousStateName: title }))
    vm.isBusy = false
  }
  return vm
}
/**
 * Types and values have separate namespaces, so the view model's type can share the function's
 * name and come with the same import.
 */
export type teladocRedirectCtrl = ReturnType<typeof teladocRedirectCtrl>
