import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS, isVelmont } from '@/core/edition'
import type { Section } from '@/core/guard/sectionPermissions'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { visitClientPortal } from '../commonUtils/member/openClientPortalLink'

/** What tabs depend on: whether the member sees them, what they are called and where they lead. */
export class ConditionalTabService {
  constructor(private services: Services) {}

  // Not cached, as the account can be switched.
  #may = (section: Section, right: 'read' | 'all' = 'read') =>
    this.services.kinfoldService.getKinfoldSectionPermissions()[section]?.[right]
  /** Waits for the profile and the settings, which set values in `rootScope`: a page opened by its URL may show before they arrive. */
  async #known() {
    const { dynamicSettingsService, profileService } = this.services
    await Promise.allSettled([profileService.getProfile(), dynamicSettingsService.memberDynamicSettings()])
    return Orvia.rootScope
  }
  async #hasTile(name: string) {
    const { mychartAllowedDataTiles, showMyChartTiles } = await this.#known()
    return showMyChartTiles && mychartAllowedDataTiles?.[name]
  }

  readonly #visible: Record<string, () => unknown> = {
    isVelmont,
    isProcedurePriceCompareVisible: async () => (await this.#known()).primaryCareCall && this.#may('doctors', 'all')
      && this.services.appStorage.get<UserInfo>('user_info')?.plan_name,
    isvirtualHealthVisible: () => this.#may('teladoc') && this.services.virtualHealthService.hasPermission(),
    isViewDoctorVisible: () => this.#may('doctors'),
    isFindDoctorVisible: () => this.#may('doctors', isVelmont() ? 'read' : 'all'),
    isPharmacyVisible: () => this.#may('pharmacies'),
    isFormularyEnabled: () => this.services.clientConfigService.isEnabled('formulary'),
    isAppointmentListVisible: () => isVelmont() && this.#may('scheduling'),
    'myPolicy.read': () => this.#may('myPolicy'),
    'allergy.read': () => this.#may('allergy'),
    'healthSurvey.read': () => this.#may('healthSurvey'),
    'familyHistory.read': () => this.#may('familyHistory'),
    vaccine_tracker: async () => this.#may('immunization')
      && !(await this.services.dynamicSettingsService.clientFeatures()).covid_vaccine_tracker?.disabled,

    // Tiles of the patient portal
    isEstimateVisible: () => this.#hasTile('patientestimates'),
    isBillingVisible: () => this.#hasTile('accountsummary'),
    isAppointmentVisible: () => this.#hasTile('appointments'),
    isMessagesVisible: () => this.#hasTile('messages'),
    isLettersVisible: () => this.#hasTile('letters'),
    isGrowthChartVisible: () => this.#hasTile('growthchart'),
  }
  /** False for an unknown rule; rejects when a request fails. */
  isTabVisible = async (key: string): Promise<boolean> =>
    Object.hasOwn(this.#visible, key) && !!await this.#visible[key]!()

  getTabTitle = async (key: string) => key === 'virtualHealth'
    ? this.services.virtualHealthService.getVirtualHealthTabName() : undefined

  handleRedirect(key: string) {
    const { commonUtils, virtualHealthService } = this.services
    if (key === 'virtualHealth') void virtualHealthService.handleVirtualHealthRedirection()
    else if (key === 'patientPortal') void visitClientPortal(THEME_CONSTANTS.SSO_URLS?.MESSAGING)
    else if (key === 'covid19Testing') {
      const providerData = commonUtils.encodeParams({ covid_testing_location: true })
      void openPage('find_a_doctor', { providerData })
    }
  }
  /** Returns true if the action is known. */
  async handleActions(key: string): Promise<true | undefined> {
    if (key === 'removeAppStorage') this.services.appStorage.remove('find_doctors_params')
    return key === 'removeAppStorage' || key === 'mycharts' || undefined
  }

  /** Velmont's provider search has a tab for COVID-19 tests and one for other care. Returns the current one. */
  isTabActive(): string | undefined {
    const { current, params } = router.globals
    if (!isVelmont() || current.name !== OV_CONSTANTS.SCREEN_VIEWS.findADoctor) return undefined
    const { covid_testing_location } = this.services.commonUtils.decodeParams(params.providerData)
    return covid_testing_location ? 'covidTesting' : 'reziRire'
  }
}

declare module '@/core/orvia' {
  interface Services { conditionalTabService: ConditionalTabService }
}
Orvia.service('conditionalTabService', (services) => new ConditionalTabService(services))
