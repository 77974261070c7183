/*
 * Shows one topic of a client's own help, picked from the list by the index in the page's
 * parameters.
 */
import { reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { titlePage } from '@/core/titlePage'

export function OtherSupportDetailCtrl({ supportService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    topic: loading(async () => {
      const { additional_support_page_content: topics = [] } = await supportService.getOtherSupportItems()
      const topic = topics[Number(params.index)]
      // Covers an index past the end and a missing one, as `Number(undefined)` is NaN and finds
      // nothing. The load then fails instead of giving an empty topic.
      if (!topic) throw new Error('There is no such topic.')
      return topic
    }),
    openQuestions(category_id: number) {
      void openPage('knowledge_center_sections', { category_id })
    },
    goBack: () => { void leadBack('other_support_section') },
  })
  // Passed as a function because the heading is unknown until the topic has loaded.
  titlePage(() => vm.topic.data?.heading)
  return vm
}
export type OtherSupportDetailCtrl = ReturnType<typeof OtherSupportDetailCtrl>
