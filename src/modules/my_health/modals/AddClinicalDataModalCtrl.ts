import { computed, onScopeDispose, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { additions } from '@/core/sending/additions'
import { sending } from '@/core/sending/sending'
import { inTab } from '@/core/storage/stored'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { after } from '@/core/timers'
import { encodeWayBack, readWayBack } from '@/core/wayBack'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import { useForm } from '@/shared/forms/useForm'
import { memberDates } from '../timeframe/timeframe'
import { CLINICAL_KINDS, emptyForm, withAgain } from './clinicalForms'
import type { ClinicalDataForm } from './clinicalForms'
import { ADD_MANUALLY } from './health_provider_modal/HealthProviderModalCtrl'
import type { ProviderOption } from './health_provider_modal/HealthProviderModalCtrl'

const {
  DEFAULT_VITALS, images, numericConstants: { VACCINE_TRACKER_REDIRECT_TIMEOUT }, templateUrls, TYPE_OF_MODAL,
} = OV_CONSTANTS
/** Forms that wait while the member adds a provider, by kind of record and page. */
const waiting = inTab<Record<string, ClinicalDataForm>>('clinicalFormData')

type Procedure = NonNullable<ClinicalDataForm['procedure']>
interface Inputs {
  type: string
  fromValue?: string | null
  defaultOption?: string | null
  modalInstance: ModalInstance<string | void>
}

/** Adds one record of the member's own to the health summary. */
export function AddClinicalDataModalCtrl(services: Services, { defaultOption, fromValue, modalInstance, type }: Inputs) {
  const { allergiesService, clinicalSummaryService, commonUtils, dynamicSettingsService, modalService } = services
  const kind = CLINICAL_KINDS[type]
  const wayBack = readWayBack()
  const newest = latest()
  const isProcedure = type.includes('rocedure')
  const check = useForm()

  const form = reactive(emptyForm())
  form.vitals[0]!.name = DEFAULT_VITALS[defaultOption as keyof typeof DEFAULT_VITALS] ?? null

  /** The filled-in fields, without empty rows. */
  const content = () => JSON.stringify({
    ...form, vitals: form.vitals.flatMap(({ name, values }) => name ? [[name, values]] : []),
    immunization_dates: form.immunization_dates.flatMap(({ timestamp }) => timestamp ?? []),
  })
  const empty = content()
  // Form fields miss picked providers and a restored form, so compare the content.
  askToLeave(() => content() !== empty, modalInstance)
  const place = `${type} ${location.hash.split('?')[0]}`
  const { [place]: kept, ...others } = waiting.get() ?? {}
  if (kept) {
    waiting.set(others)
    Object.assign(form, kept)
    const { physician } = wayBack.doctorData ?? {}
    if (physician) form.physicianId = { id: physician.id, heading: physician.user.full_name, isPhysician: true }
  }

  /** After a lost answer, finds the new record among similar ones. */
  const added = additions(() => clinicalSummaryService.getClinicalSummaryOverview({}, true))
  /** Copy of the form as it was last sent, or `form` itself before that. */
  let sent = form

  const vm = reactive({
    type, kind, form, check, isProcedure,
    dates: memberDates(),
    procedureDates: commonUtils.getDateConfig(
      type === TYPE_OF_MODAL.upcomingProcedure ? { minDate: moment().add(1, 'day').startOf('day'), maxDate: moment().add(1, 'year') }
        : type === TYPE_OF_MODAL.historicalProcedure ? { maxDate: moment().startOf('day') } : {}),
    choices: loading(loadChoices),
    choicesFailure: type === TYPE_OF_MODAL.allergies
      ? translateMarkup('An error occurred while loading allergies field choices. Please contact us at [[email]]')
      : withAgain(type === TYPE_OF_MODAL.immunization
        ? 'An error occurred while loading immunization choices data.' : 'An error occurred while loading Encounter Type data.'),
    adding: sending((error) => kind!.failure(sent, error), { form: check }),
    lacksPhysician: false,
    procedures: undefined as Procedure[] | undefined,
    episodeIsTooEarly: computed((): boolean =>
      !!form.onsetDate && !!form.lastEpisode && moment(form.onsetDate).isAfter(moment(form.lastEpisode), 'day')),
    isComplete: computed((): boolean => !!vm.choices.data && vm.check.valid && !vm.episodeIsTooEarly
      && (kind?.asksForPhysician !== 'required' || !!form.physicianId)
      && (!isProcedure || !!form.procedure || !!vm.procedures?.some(({ name }) => name === form.procedureName))),
    choosePhysician, searchProcedures, saveData,
    // `apiSuccess` is true once the form was sent: any try may have saved the record, even if its answer was lost.
    close: () => modalInstance.dismiss({ apiSuccess: sent !== form }),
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
    return vm.procedures = found.map(({ id, name }) => ({ id, name: toTitleCase(name) }))
  }

  async function choosePhysician() {
    const chosen = await modalService.open({
      templateUrl: templateUrls.healthProviderModal, controller: 'HealthProviderModalCtrl',
    }).result.catch(() => undefined)
    if (chosen === ADD_MANUALLY) return addProvider()
    if (chosen) form.physicianId = chosen as ProviderOption
    vm.lacksPhysician = !form.physicianId
  }

  /** The form waits until the member comes back, with the new provider or without. */
  function addProvider() {
    const waits = { fromTo: type, fromModal: fromValue }
    waiting.set({ ...waiting.get(), [place]: form })
    modalInstance.close(type)
    void openPage('add_doctor_facility', { doctorsOnly: true }, {
      waits: true, wayBack: { ...waits, params: { params: encodeWayBack({ ...wayBack, doctorData: undefined, ...waits }) } },
    })
  }

  function missing(): string | undefined {
    if (type === TYPE_OF_MODAL.vitals && !form.vitals.some(({ name }) => name)) return 'At least one vital must be included prior to saving.'
    if (isProcedure && !form.procedure) return 'Procedure name should be selected.'
  }

  function saveData() {
    const reason = missing()
    if (reason) {
      vm.adding.failure = translate(reason)
      check.submitted = false
      return
    }
    const entry = sent = JSON.parse(JSON.stringify(form)) as ClinicalDataForm
    const success = translate('Nice! You’ve successfully added your [[dataTypeName]].', { dataTypeName: translate(kind!.noun) })
    return vm.adding.send<unknown>(() => kind!.save(services, entry), () => {
      commonUtils.showSuccessToast(success)
      modalInstance.close()
      if (type === TYPE_OF_MODAL.vitals && wayBack.back === 'challenge_details') void leadBack('clinical_summary')
    }, {
      success, entry, found: () => added.find(({ summary }) => kind!.alike(summary, entry)),
    })
  }

  /** Stops the redirect to the page that some vaccines have. It opens a moment after such a vaccine is chosen. */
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
  // When the typed name changes, the procedure that was picked for it no longer counts.
  watch(() => form.procedureName, (name) => {
    vm.procedures = vm.adding.failure = undefined
    if (name !== form.procedure?.name) form.procedure = undefined
  })
  // A change may have corrected what was missing or refused, so clear the message.
  watch(() => [form.onsetDate, form.lastEpisode, form.vitals.some(({ name }) => name)], () => { vm.adding.failure = undefined })
  return vm
}
export type AddClinicalDataModalCtrl = ReturnType<typeof AddClinicalDataModalCtrl>
