import { computed, getCurrentScope, nextTick, onScopeDispose, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { forEdition, isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { webPortal } from '@/core/environment'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { toDay } from '@/core/texts/days'
import { markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { getCurrentOrProposedLanguage, translate, useLanguage } from '@/core/texts/texts'
import { scrollBehavior } from '../commonUtils/device/scrollBehavior'
import type { LegalDocuments } from '../commonUtils/dialogs/documents/showTermsAndConditions'
import { standsWithMenu } from '../menu/standsWithMenu'
import { ageInWords } from './ageInWords'

const {
  CLIENT_SLUG_NAME_MAP, CLIENT_SUPPORT_EMAIL, DOCUMENT_TYPE, LEGAL_DOC_ROUTES, POLICY_DOCUMENTS, SUPPORT_PHONE_NUMBERS,
} = OV_CONSTANTS
const { rootScope } = Orvia

type Inputs = ScreenInputs & Partial<LegalDocuments> & { isInModal?: boolean, close?: () => void }
const contact = (scheme: string, address: string) => markup`<a href="${scheme}:${address}">${address}</a>`

/** Reads the date as the same day in every time zone. */
export const legalDay = (date: string) => toDay(date) ?? moment(date)

/** Whether a new version is published but takes effect a day or more from now; until then the previous one shows. */
export const isYetToCome = (date?: string) => !!date && legalDay(date).startOf('day').diff(moment(), 'hours', true) >= 24

function useNames(vm: { appPortal: string, language: string }, { kinfoldService }: Services) {
  const names = reactive({
    appName: computed(() => vm.appPortal === THEME_CONSTANTS.APP_PORTAL
      ? THEME_CONSTANTS.APP_NAME : (CLIENT_SLUG_NAME_MAP as Record<string, string>)[vm.appPortal]),
    company: OV_CONSTANTS.MAKER_NAME,
    email: computed(() => contact('mailto', forEdition(CLIENT_SUPPORT_EMAIL, vm.appPortal))),
    phone: computed(() => contact('tel', forEdition(SUPPORT_PHONE_NUMBERS, vm.appPortal))),
    kinfoldTerm: OV_CONSTANTS.DEFAULT_KINFOLD_TERM,
    ageOfConsent: OV_CONSTANTS.MINIMUM_REGISTRATION_AGE as number,
    ageOfConsentText: computed((): string => ageInWords(names.ageOfConsent, vm.language)),
  })
  kinfoldService.getKinfoldTerm().then((term) => { names.kinfoldTerm = term }, () => {})
  kinfoldService.getAgeOfConsent().then((age) => { names.ageOfConsent = age ?? names.ageOfConsent }, () => {})
  return names
}

/** The section with this id. Takes the last match, as the page below a dialog may show the same document. */
const sectionOf = (id: unknown) => [...document.querySelectorAll<HTMLElement>('[id]')].findLast((one) => one.id === id)

function readOn(section: HTMLElement) {
  section.scrollIntoView()
  section.closest<HTMLElement>('.legal-clause')?.focus({ preventScroll: true })
}

/** Brings back the member's language before the next screen opens, unless that is a legal document, too. */
const restoreLanguage = () => router.transitionService.onFinish(
  { to: (state) => !LEGAL_DOC_ROUTES.includes(state!.name) },
  () => useLanguage(rootScope.currentLangCode!).catch(() => {})) as () => void

/** Shows legal documents: on their own pages, in the terms dialog, in registration and in the documents update. */
export function legalDocCtrl(services: Services, inputs: Inputs) {
  const { appPortal, close, isInModal, params, showPrivacyPolicy, showTermsOfService } = inputs
  const { commonUtils, dynamicSettingsService, mixPanelService, modalService } = services
  /** Absent if the documents show within another screen. */
  const documentType = params.documentType as number | undefined
  const isOld = params.version === 'old'
  const dateOf = (date?: string) => date && legalDay(date).format(translate('MMMM DD, YYYY'))

  const vm = reactive({
    /** The edition whose documents show. */
    appPortal: appPortal ?? THEME_CONSTANTS.APP_PORTAL,
    documentType,
    /** Whether visitors also get the "Back" below the banner. Links can request it. */
    allowBack: !!params.allowBack,
    isReady: false,
    language: computed(() => commonUtils.getCurrentLanguageCode()),
    publishedDate: computed(() => dateOf(rootScope.newTOSPublishedDate)),
    effectiveDate: computed(() => dateOf(rootScope.newTOSEffectiveDate)),
    headingTag: documentType ? 'h2' : 'h3',
    /** Pages and dialogs with a single document show its title themselves. */
    hasTitle: isInModal ? showTermsOfService && showPrivacyPolicy : !documentType,
    /** By document type: whether the previous version shows. */
    isOld: { 1: isOld, 2: isOld, 3: isOld } as Record<number, boolean>,
    names: {} as ReturnType<typeof useNames>,
    canOpen, changeLanguage, gotoPage, gotoSection, scrollToTarget, togglePrivacyPolicyToS,
    goBack: () => { void leadBack('login') },
    goHomePage: () => { void leaveFor('login') },
  })
  vm.names = useNames(vm, services)
  const scope = getCurrentScope()!

  /** Changes the language of the legal texts; the member's own setting stays. */
  async function changeLanguage(language: string, type?: number) {
    try { await useLanguage(`${language}-term`) } catch { return }
    // If the dialog was closed meanwhile, don't open it again.
    if (!isInModal || !type || !scope.active) return
    modalService.dismissAll()
    const is = (document: number) => type === document
    commonUtils.showTermsAndConditions(
      is(DOCUMENT_TYPE.termsOfService), is(DOCUMENT_TYPE.privacyPolicy), is(DOCUMENT_TYPE.cookiePolicy), vm.appPortal,
      inputs.mixPanelParentEvent, inputs.titleOverride, inputs.contentKeyOverride, undefined, inputs.analyticsParts)
  }

  /**
   * Whether a link works. Members who have yet to accept the documents can
   * open no other page, and in registration another page would end the flow.
   */
  function canOpen(state: string) {
    const page = rootScope.latestStateParams
    return POLICY_DOCUMENTS.includes(state) || !!documentType || (!!isInModal && !!page && standsWithMenu(page))
  }

  function report(event: string) {
    if (isInModal && showPrivacyPolicy && isVelmont()) mixPanelService.trackEvent(`Privacy Policy - ${event}`)
  }

  function gotoPage(state: string, scrollToTarget?: string) {
    report('Clicked Term')
    const target = commonUtils.getTargetStateForLegalDocsRedirection(state)
    // Documents within another screen open in a new tab, so that the screen stays as it is.
    if (!documentType && POLICY_DOCUMENTS.includes(target)) {
      // The version to accept may not be published yet, so its section on this screen comes first.
      const section = !isInModal && sectionOf(scrollToTarget)
      if (section) return readOn(section)
      const page = router.stateService.href(target, { scrollToTarget })!
      if (rootScope.IS_MOBILE) window.open(`${webPortal}/${page}`, '_system')
      else window.open(page, '_blank')
      return
    }
    void openPage(target, { scrollToTarget })
    close?.()
  }

  function gotoSection(id: string) {
    report('Clicked Terms')
    const section = sectionOf(id)
    if (section) readOn(section)
  }

  function scrollToTarget() {
    sectionOf(params.scrollToTarget)?.scrollIntoView({ behavior: scrollBehavior() })
  }

  function togglePrivacyPolicyToS(type: number) {
    vm.isOld[type] = !vm.isOld[type]
    void nextTick(() => document.getElementById('tos_pp_wrap')?.scrollIntoView())
  }

  /** Waits for the texts in their language and for the dates of the versions. */
  async function prepare() {
    const language = params.language as string | undefined
    const isLegal = getCurrentOrProposedLanguage().endsWith('-term') && !language
    await Promise.allSettled([
      isLegal || changeLanguage(language ?? commonUtils.getCurrentLanguageCode()),
      dynamicSettingsService.anonymousDynamicSettings(),
    ])
    // On documents_update members accept the new version, so it shows at once.
    const isAsked = router.globals.current.name === 'documents_update'
    if (!isAsked && isYetToCome(rootScope.newTOSPublishedDate || rootScope.newTOSEffectiveDate)) vm.isOld[1] = vm.isOld[2] = true
    vm.isReady = true
  }
  void prepare()
  if (!isInModal) onScopeDispose(restoreLanguage())
  return vm
}
export type legalDocCtrl = ReturnType<typeof legalDocCtrl>
