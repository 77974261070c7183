import { computed, reactive } from 'vue'
import type { KinfoldSectionChoice } from '@/shared/records/kinfoldMember'
import {
  grantAfter, EDIT, everySection, followParts, followSections, FULL_ACCESS, HEALTH_SUMMARY, sharedGrant, spelledOut, VIEW,
} from '../permissions/grants'
import type { Grants } from '../permissions/grants'
import { showExtraWarningModal, showPermissionDependencyModal } from '../permissions/linkedAccess'

/** Key of the right to sensitive data, which is no section. */
export const SENSITIVE = 'sensitive'

/** The switches for what somebody may view and edit. One switch may change others; sensitive data is saved by itself. */
export function useGrants(changed: () => void, sensitiveDataChanged: () => void) {
  const vm = reactive({
    sections: [] as KinfoldSectionChoice[],
    selected: {} as Grants,
    sensitiveDataAccess: undefined as number | undefined,
    pressed: undefined as number | typeof SENSITIVE | undefined,
    viewed: computed(() => switchedOn(() => true, VIEW)),
    edited: computed(() => switchedOn((grant) => grant === EDIT, EDIT)),
    /** Resolves once the questions about the last change are answered. */
    asking: Promise.resolve(),
    start, changeSensitiveData,
    change: (section: KinfoldSectionChoice, pressed: number) => vm.asking = change(section, pressed),
  })
  const switchedOn = (isOn: (grant: number) => boolean, option: number): Grants =>
    Object.fromEntries(Object.entries({ ...vm.selected, [SENSITIVE]: vm.sensitiveDataAccess })
      .flatMap(([id, grant]) => grant && isOn(grant) ? [[id, option]] : []))
  const partsOf = (id: number) => vm.sections.find((section) => section.id === id)?.sub_categories ?? []
  const give = (sections: { id: number }[], grant?: number) => { for (const { id } of sections) vm.selected[id] = grant }

  function start(sections: KinfoldSectionChoice[], grants: Record<string, number> = {}, sensitive?: number, isEditable = true) {
    vm.sections = sections
    vm.selected = spelledOut(grants, sections)
    vm.sensitiveDataAccess = sensitive || undefined
    if (isEditable && grants[HEALTH_SUMMARY] && !grants[FULL_ACCESS]) void spellOut(sections.find(({ id }) => id === HEALTH_SUMMARY)!, grants)
  }

  /**
   * When the page opens: if the saved right to the health summary needs other
   * rights, asks whether to add them. Without an answer nothing changes.
   */
  async function spellOut(summary: KinfoldSectionChoice, given: Grants) {
    const shared = { ...vm.selected }
    const { isLeft } = await link(summary)
    if (isLeft) vm.selected = shared
    else if (JSON.stringify(vm.selected) !== JSON.stringify(given)) changed()
  }

  async function link(section: KinfoldSectionChoice) {
    const parts = partsOf(HEALTH_SUMMARY)
    const before = vm.selected[HEALTH_SUMMARY]
    const answer = await showPermissionDependencyModal(vm.selected, section, section.id === HEALTH_SUMMARY ? parts : [])
    const needed = vm.selected[HEALTH_SUMMARY]
    // If this section needs the health summary, it needs all parts of the summary, too.
    if (needed && needed !== before) for (const { id } of parts) vm.selected[id] = Math.max(vm.selected[id] ?? 0, needed)
    followParts(vm.selected, vm.sections)
    return answer
  }

  async function change(section: KinfoldSectionChoice, pressed: number) {
    const held = vm.selected
    const before = { ...held }
    vm.pressed = section.id
    vm.selected[section.id] = grantAfter(vm.selected[section.id], pressed)
    const isAccepted = section.id === FULL_ACCESS ? await changeAll() : await changeOne(section)
    // An earlier change failed meanwhile, and `start` has reset the switches to the platform's rights.
    if (vm.selected !== held) return
    // If the member declines or closes the question, nothing changes, here or on the server.
    if (isAccepted) changed()
    else vm.selected = before
  }

  function changeAll() {
    const all = everySection(vm.sections)
    give(all, vm.selected[FULL_ACCESS])
    return showExtraWarningModal(vm.selected, all)
  }

  async function changeOne(section: KinfoldSectionChoice) {
    const parts = partsOf(HEALTH_SUMMARY)
    if (parts.some(({ id }) => id === section.id)) vm.selected[HEALTH_SUMMARY] = sharedGrant(vm.selected, parts)
    followSections(vm.selected, vm.sections)
    if (!await showExtraWarningModal(vm.selected, [section])) return false
    const { isLeft } = await link(section)
    return !isLeft
  }

  function changeSensitiveData(pressed: number) {
    vm.pressed = SENSITIVE
    vm.sensitiveDataAccess = grantAfter(vm.sensitiveDataAccess, pressed)
    sensitiveDataChanged()
  }
  return vm
}
export type GrantsOfMember = ReturnType<typeof useGrants>
