/*
 * Lets the member narrow the allergies by type, status and severity, with at most one option for
 * each. The choices are loaded first, and a watcher then restores the picks from the filter passed
 * in. Applying or resetting closes the modal with a new filter.
 */
import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { Choice } from '@/shared/records/choice'
import type { AllergyFilterPayload } from '../../allergies/allergiesService'

const { NONE_ALLERGY } = OV_CONSTANTS
type Option = Choice | typeof NONE_ALLERGY
type Kind = 'type' | 'status' | 'severity'
interface Inputs { filterPayload: AllergyFilterPayload, modalInstance: ModalInstance<AllergyFilterPayload> }

export function AllergiesFilterCtrl({ allergiesService }: Services, { filterPayload, modalInstance }: Inputs) {
  const chosen = reactive<Partial<Record<Kind, Option>>>({})
  const vm = reactive({
    chosen,
    choices: loading(async () => {
      const { allergy_types_choices, severity_choices, status_choices } = await allergiesService.getAllergyFilterChoices()
      return { type: allergy_types_choices, status: status_choices, severity: severity_choices }
    }),
    /** "None" takes a choice back. */
    optionsOf: (kind: Kind): Option[] => [
      ...chosen[kind] ? [{ ...NONE_ALLERGY, display_text: translate('None') }] : [], ...vm.choices.data?.[kind] ?? [],
    ],
    applyFilter, resetForm: () => modalInstance.close({ severity: null, status: null, type: null, isFilteredData: false }),
  })

  function applyFilter() {
    // Kinds never picked and those set back to "None" drop out here, so neither counts as a
    // filter.
    const entries = Object.entries(chosen).filter(([, option]) => option && option.id !== NONE_ALLERGY.id)
    // Each id is wrapped in a list. A type with id 3 and a status of "None" give { type: [3],
    // isFilteredData: true }; with nothing picked, only isFilteredData: false remains.
    modalInstance.close({
      ...Object.fromEntries(entries.map(([kind, option]) => [kind, [option.id]])), isFilteredData: entries.length > 0,
    })
  }

  watch(() => vm.choices.data, (choices) => {
    for (const kind of ['type', 'status', 'severity'] as const) {
      // The filter holds ids, so the option object has to be looked up in the loaded list. An id
      // that is absent or no longer offered leaves the kind unpicked.
      chosen[kind] = choices?.[kind].find(({ id }) => id === filterPayload[kind]?.[0])
    }
  })
  return vm
}
export type AllergiesFilterCtrl = ReturnType<typeof AllergiesFilterCtrl>
