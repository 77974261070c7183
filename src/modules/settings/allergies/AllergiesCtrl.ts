import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import type { AllergyEntry, AllergyFilterPayload } from './allergiesService'

const unfiltered = (): AllergyFilterPayload => ({ severity: null, status: null, type: null })
/** "Other" stands for the member's own word. */
const ownWord = (text?: string | null, own?: string | null) => (text === 'Other' ? own : text) || undefined

export const shownName = ({ allergy, name }: AllergyEntry): string => allergy.name === 'Other' && name ? name : allergy.name
export const shownReaction = ({ other_reaction, reactions }: AllergyEntry) => ownWord(reactions, other_reaction)
export const shownTreatment = ({ other_treatment, treatment }: AllergyEntry) => ownWord(treatment, other_treatment)

/** What the member is allergic to. */
export function AllergiesCtrl(services: Services, { params }: ScreenInputs) {
  const { allergiesService, commonUtils, modalService, myHealthService } = services
  let filter = unfiltered()

  const vm = reactive({
    mayChange: mayChange('allergy'),
    isBackEnabled: !!commonUtils.decodeParams(params.params).back,
    list: loading(loadAllergies),
    filterCount: 0,
    isSaving: false,
    markHasNoAllergies, openFiltersModal,
    addAllergy: () => leave('add_allergy'),
    editAllergy: ({ id }: AllergyEntry) => leave('edit_allergy', { allergyId: id }),
  })

  async function loadAllergies() {
    const reply = await allergiesService.getAllergies(filter)
    const nameOf = (entry: AllergyEntry) => shownName(entry).toLowerCase()
    return { ...reply, allergies: [...reply.allergies].sort((one, other) => nameOf(one).localeCompare(nameOf(other))) }
  }

  const leave = (state: string, toParams = {}) => void commonUtils.goToState(state, toParams, 'allergies', { ...params })

  async function markHasNoAllergies() {
    vm.isSaving = true
    await allergiesService.markHasNoAllergies().then(() => { vm.list.data!.has_no_allergies = true }, () => {})
    vm.isSaving = false
  }

  async function openFiltersModal() {
    const chosen = await modalService.open<AllergyFilterPayload>({
      templateUrl: OV_CONSTANTS.templateUrls.allergiesFilterModal, controller: 'AllergiesFilterCtrl', windowClass: 'animate-bottom',
      resolve: { filterPayload: filter },
    }).result.catch(() => undefined)
    if (!chosen) return
    filter = chosen
    vm.filterCount = [chosen.type, chosen.status, chosen.severity].filter(Boolean).length
    scrollTo({ top: 0 })
    void vm.list.load()
  }

  watch(() => !!vm.list.data, () => { myHealthService.provideGeneralIntro().catch(() => {}) }, { once: true })
  return vm
}
export type AllergiesCtrl = ReturnType<typeof AllergiesCtrl>
