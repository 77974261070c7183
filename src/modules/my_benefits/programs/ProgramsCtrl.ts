import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { pathOpens } from '@/core/guard/pathOpens'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { leaveFor, openPage, openPath } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { LIST_FAILURE, shownPrograms } from './programRows'
import type { ProgramRow } from './programRows'
import type { WellnessProgram } from './programsService'

const { DESKTOP, MOBILE } = OV_CONSTANTS.INTERNAL_LINK

/** Path of an affidavit, an article or another page that opens instead of the program's own. */
function pathOf({ internal_redirect_url, knowledge_center_url, redirect_to_knowledge_center }: WellnessProgram) {
  const path = (redirect_to_knowledge_center && knowledge_center_url) || internal_redirect_url
  return path === MOBILE.PRICE_COMPARE ? DESKTOP.PRICE_COMPARE : path
}

/** The programs of the member's employer, and what they have earned in them. */
export function ProgramsCtrl({ commonUtils, dynamicSettingsService, programsService }: Services) {
  // Once the member has left, neither a program nor an introduction opens.
  const newest = latest()
  let isIntroduced = false
  const programs = loading(async () => {
    const { client_info } = await newest(dynamicSettingsService.memberDynamicSettings().catch(() => undefined)) ?? {}
    const list = await newest(programsService.getProgramsList())
    const [first, second] = list.programs ?? []
    // Some clients skip the list if there is only one program and it has a page of its own.
    const hasPage = first && !second && !first.is_child_programs_exist && !pathOf(first)
    if (hasPage && client_info?.hide_single_program_list_page) await leadOn('program_detail', { program: first.id })
    else if (!isIntroduced) void programsService.openWellnessProgramExplainerModal(client_info?.display_name)
    isIntroduced = true
    return shownPrograms(list)
  })
  // What is still being sent, like a signed affidavit, may count for a program, so load the programs again afterwards.
  whenSent(() => programs.load())

  function open(program: ProgramRow) {
    const { id, is_child_programs_exist, program_id } = program
    const path = pathOf(program)
    if (path) openPath(path)
    else if (is_child_programs_exist) void openPage('nested_programs', { program: program_id })
    else void openPage('program_detail', { program: id })
  }

  return reactive({
    programs, open,
    mayOpen: (program: ProgramRow) => pathOpens(pathOf(program)),
    failure: translateMarkup(LIST_FAILURE),
    title: commonUtils.getTranslatedTitle('programs'),
    goBack: () => { void leaveFor('dashboard') },
  })
}
export type ProgramsCtrl = ReturnType<typeof ProgramsCtrl>
