/*
 * Lets members choose specialities from a full and a popular list, both filtered by the same
 * search text. The choice is kept by id in `vm.chosen` and starts from the ids in
 * `specialityList`. If the page was opened from a provider form, `next` places the choice in the
 * `data` of that form's route, where `handWrittenForm` takes it out. Otherwise `next` leads back
 * to `find_a_doctor`.
 */
import { computed, reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { contains } from '@/core/texts/contains'
import type { Speciality } from '@/shared/records/providerRecords'
import { waitsHalfFilled } from '../handWritten'

/**
 * The states whose forms take `selectedSpecialties` from their route. The list decides how `next`
 * leaves, how "Back" behaves and whether leaving needs a question, so a new form with this picker
 * must be added here.
 */
const FORMS = ['doctor_add', 'doctor_edit', 'facility_add_edit']

export function SelectSpecialityCtrl({ commonUtils, doctorsService, loginFactory }: Services, { params }: ScreenInputs) {
  const nextState = params.nextState as string
  // Accepts one id or several: '7' gives `[7]`, `['7', '9']` gives `[7, 9]`, and a missing
  // parameter gives `[]`. The ids must be numbers, because `next` compares them with `===`.
  const chosenBefore = [params.specialityList ?? []].flat().map(Number)
  const lists = loading(async () => {
    // The page works without the popular list, so its failure only leaves that list empty. If the
    // full list fails, loading fails.
    const [specialties, popularSpecialties] = await Promise.all([
      doctorsService.getDoctorSpecialities(true), doctorsService.getPopularSpecialities(true).catch(() => []),
    ])
    return { popularSpecialties, specialties }
  })
  // Runs inside the computed lists, so reading `vm.text` here makes them update as the member
  // types. The default covers the time before the lists have loaded.
  const fitting = (list: Speciality[] = []) => list.filter(({ name }) => contains(name, vm.text))
  const vm = reactive({
    lists,
    text: '',
    /** Chosen specialities by id, including earlier ones that no list has. */
    chosen: Object.fromEntries(chosenBefore.map((id) => [id, { id, name: '' }])) as Record<number, Speciality>,
    popular: computed((): Speciality[] => fitting(lists.data?.popularSpecialties)),
    all: computed((): Speciality[] => fitting(lists.data?.specialties)),
    isReady: computed((): boolean => !!params.allowEmpty || Object.keys(vm.chosen).length > 0),
    toggle, next, goBack: next,
    help: () => commonUtils.openNeedAssistanceModal('My Health - '),
    showTips: () => openAside('knowledge_center'),
    liveChat: () => loginFactory.liveChat(),
    email: () => openAside('support_email'),
  })

  function toggle(speciality: Speciality) {
    // Separates the given speciality from the rest. With 7 chosen, toggling 7 leaves nothing;
    // toggling 9 gives 7 and 9 if `multiSelect` is set, and only 9 if not.
    const { [speciality.id]: before, ...others } = vm.chosen
    if (before) vm.chosen = others
    else vm.chosen = { ...params.multiSelect ? others : {}, [speciality.id]: speciality }
  }
  async function openAside(page: 'knowledge_center' | 'support_email') {
    // Note the choice in the address, so that "Back" restores it.
    await noteInAddress({ specialityList: Object.keys(vm.chosen) })
    void openPage(page)
  }
  // Also serves as `goBack`, so going back to a form keeps the choice and doesn't discard it.
  function next() {
    if (!FORMS.includes(nextState)) return void leadBack('find_a_doctor')
    const known = lists.data?.specialties ?? []
    // Earlier choices start with an id and an empty name, so the full entry is looked up here. If
    // the list hasn't loaded or lacks the id, the bare entry goes along, and the form prefers its
    // own entry with that id.
    const selectedSpecialties = Object.fromEntries(Object.values(vm.chosen).map((one) => [one.id, known.find(({ id }) => id === one.id) ?? one]))
    // Has to happen before leaving, because the form reads it while loading and then sets it to
    // null. An empty choice arrives as `{}` and clears the form's specialities, whereas null would
    // leave them unchanged.
    Object.assign(router.stateRegistry.get(nextState)!.data as object, { selectedSpecialties })
    void leadBack(nextState, {}, { replace: true })
  }
  // Forms and this page replace each other in the history, so "Back" never opens a form that was sent.
  backBySteps(() => !FORMS.includes(nextState), next)
  askToLeave(() => FORMS.includes(nextState) && waitsHalfFilled())
  return vm
}
export type SelectSpecialityCtrl = ReturnType<typeof SelectSpecialityCtrl>
