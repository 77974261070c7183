/*
 * Provides the screen of a single care need with its details, its questionnaires and its total of
 * points. The details are loaded on opening and again after something has been sent. If the
 * address asks for it with `isShowModal`, the completion questionnaire opens by itself when the
 * details first arrive.
 */
import { computed, reactive, watch } from 'vue'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import type { CareNeedDetail } from '@/modules/health_journey/journeysService'
import { careNeedPage } from '../care_need/careNeedPage'

/** One screening or step of care that the member is due for. */
export function CareNeedDetailCtrl({ journeysService }: Services, { params }: ScreenInputs) {
  const careNeedId = Number(params.careNeedId)
  const page = careNeedPage()
  // Without the right to change care needs nothing is requested and `careNeed` stays undefined, so
  // what reads it has to allow for that.
  const careNeed = mayChange('careNeeds') ? loading(() => journeysService.getCareNeedDetail(careNeedId)) : undefined
  whenSent(() => careNeed?.load())

  // May be called only once the details are there, because the title is read from them without a
  // check.
  function ask(questionnaireIdentity: string, isDismissalFlow?: boolean) {
    page.ask({ questionnaireIdentity, careNeedId, careNeedName: careNeed!.data!.title, isDismissalFlow })
  }
  watch(() => careNeed?.data, (detail?: CareNeedDetail) => {
    if (!params.isShowModal || !detail?.completion_questionnaire_id) return
    ask(detail.completion_questionnaire_id)
    // Don't reopen the dialog when the member comes back from a challenge.
    void noteInAddress({ isShowModal: undefined })
  }, { once: true })

  return reactive({
    page, careNeed, ask,
    totalPoints: computed(() => {
      // With 10 points for the care need and challenges worth 5 and nothing, the total is 15.
      // Before the details arrive it is 0.
      const { challenges, points } = careNeed?.data ?? {}
      return (challenges ?? []).reduce((sum, challenge) => sum + (challenge.points ?? 0), points ?? 0)
    }),
    goBack: () => void leadBack('clinical_summary'),
  })
}
export type CareNeedDetailCtrl = ReturnType<typeof CareNeedDetailCtrl>
