import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { encodeParams } from '@/core/wayBack'
import type { InsuranceSelection } from '@/shared/add_insurance/insuranceSelection'
import { getCurrentLanguageCode } from '@/shared/commonUtils/language/getCurrentLanguageCode'
import { devicePosition } from '@/shared/filters/location/searchPosition'
import { useForm } from '@/shared/forms/useForm'
import type { Choice } from '@/shared/records/choice'

const { commonInsuranceFilterOptions: { SELF_PAY }, ROUTE_STATES: { FIND_A_DOCTOR } } = OV_CONSTANTS
const PREFIX = 'Providers - Find Care Now - '

/** Short form for the provider search: a name or speciality, a place and the insurance. */
export function reziRireNowCtrl(services: Services) {
  const { accountsService, appStorage, commonUtils, mixPanelService, profileService, reziRireService } = services
  commonUtils.checkShowEmergencyBanner()
  const { city_state, current_location, home_address, zip_code } = OV_CONSTANTS[getCurrentLanguageCode()].LOCATION_CHOICES

  const vm = reactive({
    form: useForm(), search: '', city: '', state: '', zipcode: '',
    isLocated: false, hasHome: false, chosen: undefined as number | undefined,
    choices: computed((): Choice[] => [...vm.hasHome ? [home_address] : [], zip_code, city_state, ...vm.isLocated ? [current_location] : []]),
    /** The chosen place or, until there is one, the best that is known. */
    place: computed((): number => vm.chosen ?? (vm.isLocated ? current_location.id : vm.hasHome ? home_address.id : zip_code.id)),
    insurances: loading(() => reziRireService.getProviderInsurance()),
    states: loading(() => accountsService.getStateOptions()),
    selectedInsurances: [] as InsuranceSelection[],
    track: (event: string) => mixPanelService.trackEvent(PREFIX + event),
    choosePlace, chooseInsurance, findCare,
    /** Chooses the zip code as the place. Otherwise the device's position could still replace the field. */
    typeZipCode() {
      vm.track('Clicked into Zip Code Field')
      vm.chosen ??= zip_code.id
    },
  })

  const locate = () => { devicePosition(services, true).then(() => { vm.isLocated = true }, () => {}) }
  services.locationFactory.whenAllowed(locate)
  locate()

  profileService.getProfile().then(({ address_line_1, city, state, zipcode }) => {
    vm.hasHome = !appStorage.get('is_guest_session', false) && !!(address_line_1 && city && state && zipcode)
  }, () => {})

  function choosePlace(id: number) {
    vm.track(`Clicked ${vm.choices.find((choice) => choice.id === id)!.display_text}`)
    vm.chosen = id
    // Hides the messages about empty fields until the next submit.
    vm.form.submitted = false
  }

  function chooseInsurance() {
    vm.track('Clicked Insurance')
    commonUtils.openInsuranceModal({
      insurances: vm.insurances.data ?? [], selectedInsurances: vm.selectedInsurances, mixPanelParentEvent: `${PREFIX}Insurance - `,
    }).result.then((chosen: InsuranceSelection[] = []) => {
      // Self-pay has no plan, so its own name shows.
      vm.selectedInsurances = chosen.map((one) => ({ ...one, insurance_plan: one.insurance_plan || one.insurance_payor }))
    }, () => {})
  }

  function findCare() {
    vm.track('Clicked Find Care')
    const locationSelect = vm.choices.find(({ id }) => id === vm.place)
    const providerData = encodeParams({
      ...vm.search && { search: vm.search }, locationSelect,
      ...vm.selectedInsurances[0]?.id === SELF_PAY ? { self_pay: true } : { insurances: vm.selectedInsurances },
      ...vm.place === city_state.id && { city: vm.city, state: vm.states.data?.find(({ value }) => value === vm.state) },
      ...vm.place === zip_code.id && { zipcode: vm.zipcode },
    })
    void openPage(FIND_A_DOCTOR, { providerData })
  }
  return vm
}
export type reziRireNowCtrl = ReturnType<typeof reziRireNowCtrl>
