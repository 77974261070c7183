/*
 * Loads one program with its quarters and yearly challenges, and decides which of them the member
 * may open. Each load runs through the watcher, which sets the title and picks the quarter to
 * show; the rules for opening then read that quarter. Challenges and the journey open by way of
 * the member settings, as these hold the id of the health journey.
 */
import { computed, reactive, watch } from 'vue'
import { pageOpens } from '@/core/guard/pathOpens'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { shareDone } from './programRows'
import { shownQuarter, yearly } from './quarters'
import type { ProgramChallenge } from './programsService'
import type { ShownQuarter, YearlyChallenge } from './quarters'

export function programDetailCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, dynamicSettingsService, programsService } = services
  const isChild = !!params.isChildProgram
  /** Whether challenges can be opened. `challenge_details` needs the same rights as `journey_detail`. */
  const mayOpen = pageOpens('journey_detail')

  const vm = reactive({
    title: commonUtils.getTranslatedTitle('program_detail'),
    program: loading(async () => {
      const program = await programsService.getProgramsDetail(Number(params.program), isChild)
      // A program without quarters gets an empty list, and then no quarter is chosen.
      const quarters = recordsOf(Object.values(program.quarter_challenges_detail ?? {})).map(shownQuarter)
      return {
        ...program, quarters, done: shareDone(program), yearly: yearly(program.yearly_challenges, program.time_frame_end),
      }
    }),
    failure: translateMarkup('An error occurred while getting program data. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'),
    quarter: undefined as ShownQuarter | undefined,
    // Yearly challenges can be opened even when completed or late, unlike those of a quarter.
    opensYearly: ({ id }: YearlyChallenge) => !!id && mayOpen,
    // Before a quarter is chosen nothing in it opens, and a completed challenge stays closed.
    opensInQuarter: ({ completed_date, id }: ProgramChallenge) => !!id && mayOpen && !completed_date && !!vm.quarter?.isCurrent,
    opensJourney: computed((): boolean => mayOpen && !!vm.quarter?.isCurrent && !vm.quarter.isGoalMet),
    openChallenge: (challengeId: number) => goToJourney('challenge_details', { challengeId }),
    openJourney: () => goToJourney('journey_detail'),
    goBack: () => { void leadBack('dashboard') },
  })

  const newest = latest()
  // Failed settings count as none: the journey then doesn't open, and the introduction comes
  // without the client's name.
  const settingsWhileHere = () => newest(dynamicSettingsService.memberDynamicSettings().catch(() => undefined))

  async function goToJourney(state: string, own = {}) {
    const settings = await settingsWhileHere()
    const journeyId = settings?.member_info?.health_journey_id
    // Both pages need the journey's id, so without one the click has no effect.
    if (journeyId) void openPage(state, { ...own, journeyId })
  }

  watch(() => vm.program.data, (program, before) => {
    if (!program) return
    vm.title = Orvia.rootScope.pageTitle = program.program_title || vm.title
    const chosen = vm.quarter?.quarter_number
    // A reload brings new quarter objects, so find the member's choice again by its number.
    // Otherwise take the last current one: if quarter 1 ends and quarter 2 starts on March 31,
    // that day shows quarter 2.
    vm.quarter = program.quarters.find(({ quarter_number }) => quarter_number === chosen) ?? program.quarters.findLast(({ isCurrent }) => isCurrent)
    // Only the first program to arrive asks for the introduction; a reload has a `before` and
    // stops here.
    if (before) return
    void settingsWhileHere().then((settings) => programsService.openWellnessProgramExplainerModal(settings?.client_info?.display_name))
  })
  // What is still being sent may count for the program, so load it again afterwards.
  whenSent(() => vm.program.load())
  return vm
}
export type programDetailCtrl = ReturnType<typeof programDetailCtrl>
