/*
 * Loads the child programs of `params.program` and shapes them with the same helper as the main
 * list. The page starts with a translated title and takes the parent program's once the list has
 * arrived. What is still being sent may count for a part, so the list loads again afterwards.
 */
import { reactive, watch } from 'vue'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { LIST_FAILURE, shownPrograms } from './programRows'

/** The parts of a program that consists of several. */
export function NestedProgramsCtrl({ commonUtils, programsService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    title: commonUtils.getTranslatedTitle('nested_programs'),
    programs: loading(async () => {
      const list = await programsService.getChildProgramsList({ program_id: params.program as string })
      const shown = shownPrograms(list)
      // Unlike the main list, this one always shows "Let's get started!".
      return { ...shown, rows: shown.rows.map((row) => ({ ...row, hide_program_start_text: false })), title: list.parent_program_title }
    }),
    failure: translateMarkup(LIST_FAILURE),
    // `isChildProgram` makes the detail page send `program_id` along with its request.
    open: ({ id }: { id: number }) =>
      void openPage('program_detail', { program: id, isChildProgram: true }),
    goBack: () => { void leadBack('programs') },
  })
  // A list without a parent title leaves the translated one in place.
  watch(() => vm.programs.data?.title, (title) => { if (title) vm.title = Orvia.rootScope.pageTitle = title })
  whenSent(() => vm.programs.load())
  return vm
}
export type NestedProgramsCtrl = ReturnType<typeof NestedProgramsCtrl>
