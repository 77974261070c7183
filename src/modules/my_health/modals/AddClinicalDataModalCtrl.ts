import { computed, onScopeDispose, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { plainParams, router } from '@/core/router'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { after } from '@/core/timers'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import { memberDates } from '../timeframe/timeframe'
import { CLINICAL_KINDS, emptyForm, withAgain } from './clinicalForms'
import type { ClinicalDataForm } from './clinicalForms'
import { ADD_MANUALLY } from './health_provider_modal/HealthProviderModalCtrl'
import type { ProviderOption } from './health_provider_modal/HealthProviderModalCtrl'

const {
  DEFAULT_VITALS, images, numericConstants: { VACCINE_TRACKER_REDIRECT_TIMEOUT }, templateUrls, TYPE_OF_MODAL, TYPE_OF_PROVIDERS,
} = OV_CONSTANTS
/** Of the form that waits while the member adds a provider. */
const KEPT_FORM = 'clinicalFormData'

interface Inputs {
  type: string
  careNeedId?: number | null
  fromValue?: string | null
  defaultOption?: string | null
  modalInstance: ModalInstance<string | void>
}

/** Adds one record of the member's own to the health summary. */
export function AddClinicalDataModalCtrl(services: Services, { careNeedId, defaultOption, fromValue, modalInstance, type }: Inputs) {
  const {
    allergiesService, appStorage, clinicalSummaryService, commonUtils, dynamicSettingsService, modalService,
  } = services
  const kind = CLINICAL_KINDS[type]
  const screen = router.globals.current.name!
  const wayBack = commonUtils.decodeParams(router.globals.params.params)
  const newest = latest()
  let apiSuccess = false

  const form = reactive(emptyForm())
  form.vitals[0]!.name = DEFAULT_VITALS[defaultOption as keyof typeof DEFAULT_VITALS] ?? null

  const kept = appStorage.get<{ type: string, form: ClinicalDataForm }>(KEPT_FORM)
  appStorage.remove(KEPT_FORM)
  if (kept?.type === type) {
    Object.assign(form, kept.form)
    const { physician } = (wayBack.doctorData ?? {}) as { physician?: { id: number, user: { full_name: string } } }
    if (physician?.user) form.physicianId = { id: physician.id, heading: physician.user.full_name, isPhysician: true }
  }

  const vm = reactive({
    type, kind, form,
    check: useForm(),
    dates: memberDates(),
    procedureDates: commonUtils.getDateConfig(
      type === TYPE_OF_MODAL.upcomingProcedure ? { minDate: moment().add(1, 'day').startOf('day'), maxDate: moment().add(1, 'year') }
        : type === TYPE_OF_MODAL.historicalProcedure ? { maxDate: moment().startOf('day') } : {}),
    choices: loading(loadChoices),
    choicesFailure: type === TYPE_OF_MODAL.immunization
      ? withAgain('An error occurred while loading immunization choices data.') : withAgain('An error occurred while loading Encounter Type data.'),
    isSaving: false,
    apiError: undefined as string | Markup | undefined,
    lacksPhysician: false,
    procedureName: form.procedure?.name ?? '',
    hasNoProcedure: false,
    episodeIsTooEarly: computed((): boolean =>
      !!form.onsetDate && !!form.lastEpisode && moment(form.onsetDate).isAfter(moment(form.lastEpisode), 'day')),
    isComplete: computed((): boolean => vm.check.valid && !vm.episodeIsTooEarly
      && (kind?.asksForPhysician !== 'required' || !!form.physicianId)
      && (!type.includes('rocedure') || !!form.procedure)),
    choosePhysician, searchProcedures, saveData,
    close: () => modalInstance.dismiss({ apiSuccess }),
  })

  async function loadChoices() {
    if (type === TYPE_OF_MODAL.allergies) return { allergies: await allergiesService.getAllergyAddChoices() }
    if (type === TYPE_OF_MODAL.encounters) return { visits: await clinicalSummaryService.getEncounterVisitChoices() }
    if (type !== TYPE_OF_MODAL.immunization) return {}
    const features = await dynamicSettingsService.clientFeatures().catch(() => undefined)
    return {
      immunizations: await clinicalSummaryService.getImmunizationChoices({
        include_categories: !features?.covid_vaccine_tracker?.disabled,
      }),
    }
  }
  async function searchProcedures(search_text: string) {
    const found = await newest(clinicalSummaryService.procedureTypeAhead({ search_text }))
    vm.hasNoProcedure = !found.length
    // Who types the whole name has chosen it.
    form.procedure ??= found.find(({ name }) => name.toLowerCase() === search_text.trim().toLowerCase())
    return found
  }

  async function choosePhysician() {
    const chosen = await modalService.open<ProviderOption | string>({
      templateUrl: templateUrls.healthProviderModal, controller: 'HealthProviderModalCtrl', size: 'SIZE_414',
      windowClass: 'animate-bottom', resolve: { typeOfProvider: TYPE_OF_PROVIDERS.DOCTORS },
    }).result.catch(() => undefined)
    if (chosen === ADD_MANUALLY) return addProvider()
    if (chosen) form.physicianId = chosen as ProviderOption
    vm.lacksPhysician = !form.physicianId
  }

  /** The form waits until the member comes back with the new provider. */
  function addProvider() {
    appStorage.set(KEPT_FORM, { type, form })
    modalInstance.close(type)
    void commonUtils.goToState('add_doctor_facility', { doctorsOnly: true }, screen, plainParams(router.globals.params), {
      successState: screen, typeOfModal: type, finalSuccessState: screen, fromTo: type, careNeedId, fromModal: fromValue,
    })
  }

  async function saveData() {
    vm.apiError = undefined
    if (type === TYPE_OF_MODAL.vitals && !form.vitals.some(({ name }) => name)) {
      vm.apiError = translate('At least one vital must be included prior to saving.')
      return vm.check.reset()
    }
    vm.isSaving = true
    try {
      await kind!.save(services, form)
    } catch (error) {
      vm.apiError = Object.values(refusalsOf(error))[0] ?? kind!.failure(form, error as ApiError)
      vm.isSaving = false
      return
    }
    apiSuccess = true
    commonUtils.showSuccessToast(
      translate('Nice! You’ve successfully added your [[dataTypeName]].', { dataTypeName: translate(kind!.noun) }))
    modalInstance.close()
    if (type === TYPE_OF_MODAL.vitals && wayBack.back === 'challenge_details') {
      void commonUtils.goBackToState(router.globals.params.params, 'clinical_summary')
    }
  }

  /** Doses of some vaccines are kept on a page of their own. */
  let stopRedirect = () => {}
  onScopeDispose(() => stopRedirect())
  watch(() => form.immunization, (chosen) => {
    stopRedirect()
    const address = chosen?.vaccine_tracker_redirect_url
    if (!address) return
    const notice = openInfoModal({
      hideClose: true, image: images.information, heading: translate('Redirecting to Vaccine Tracker'), paragraphTextAlign: 'left',
      paragraphs: [translate('One moment while we take you to the right place to track each dose of your COVID-19 vaccine.')],
      buttons: [{
        id: 'vaccine-tracker-redirect-modal', class: 'orvia-btns__secondary', text: translate('Select a different immunization'),
        onClick() {
          form.immunization = undefined
          notice.close()
        },
      }],
    })
    stopRedirect = after(VACCINE_TRACKER_REDIRECT_TIMEOUT, () => {
      notice.close()
      modalInstance.close(type)
      location.hash = address
    })
  })
  // A name that was changed is no longer the one that was picked.
  watch(() => vm.procedureName, (name) => {
    vm.hasNoProcedure = false
    if (name !== form.procedure?.name) form.procedure = undefined
  })
  return vm
}
export type AddClinicalDataModalCtrl = ReturnType<typeof AddClinicalDataModalCtrl>
