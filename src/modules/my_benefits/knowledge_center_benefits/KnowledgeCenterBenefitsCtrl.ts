/*
 * Shows the articles of one section, and lets the member search them and read one. Which view
 * applies follows from two fields: `article` wins over `searched`, and with neither set the member
 * sees the section. The title, the back button and the steps back are derived from these two, so
 * changing them is enough to move between views.
 */
import { computed, reactive } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { focusNewPage } from '@/core/focusPage'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { libraryFailure } from '@/modules/support/knowledge_center/libraryFailure'
import type { KnowledgeCenterArticle } from '@/modules/support/supportService'

/** Articles on the client's benefits. With `articleId` other screens open a single one. */
export function KnowledgeCenterBenefitsCtrl({ supportService }: Services, { params }: ScreenInputs) {
  // Here going back leaves the screen at once, even if the member has searched or opened another
  // article meanwhile.
  const isSingle = !!params.articleId

  const vm = reactive({
    isSingle,
    section: loading(async () => {
      const { articles: { articles } } = await supportService.getArticlesBySection(Number(params.sectionId))
      const wanted = articles.find(({ id }) => isSameId(id, params.articleId))
      // Don't open the wanted article if the member has searched for something meanwhile.
      if (wanted && !vm.searched) openArticle(wanted)
      return articles
    }),
    failure: libraryFailure('An error occurred while getting knowledge center details. [[startAnchor]] Please refresh [[endAnchor]] If problem persists, please contact us at [[email]]'),
    article: undefined as KnowledgeCenterArticle | undefined,
    searchTerm: '',
    /** The term that `results` are for. */
    searched: '',
    results: loading(findArticles),
    title: computed((): string => vm.article?.name ?? translate(vm.searched ? 'Search Results' : 'My Benefits')),
    isBack: computed((): boolean => isSingle || !!vm.article || !!vm.searched),
    openArticle, search, goBack,
    openTicket: () => { void leaveFor('support_email') },
  })

  function openArticle(article: KnowledgeCenterArticle) {
    vm.article = article
    window.scrollTo(0, 0)
    void focusNewPage()
  }

  async function findArticles(): Promise<KnowledgeCenterArticle[]> {
    // Without a searched term the answer is an empty list, and no request is sent.
    return vm.searched ? (await supportService.searchArticles(vm.searched)).articles.results : []
  }
  function search() {
    // A term of nothing but spaces changes nothing, so earlier results stay.
    const term = vm.searchTerm.trim()
    if (!term) return
    // `findArticles` reads `searched` from `vm`, so set it before loading. An article left open
    // would keep its name as the title.
    Object.assign(vm, { article: undefined, searched: term })
    // Drop the old results, or they would stand under the new term while it loads.
    vm.results.data = undefined
    void vm.results.load()
  }

  function goBack() {
    if (isSingle) return void leadBack('programs')
    // One step at a time: an article opened from results leads back to them, since `searched`
    // stays. The next step clears the search.
    if (vm.article) vm.article = undefined
    else Object.assign(vm, { searched: '', searchTerm: '' })
    void focusNewPage()
  }

  backBySteps(() => isSingle || !vm.isBack, goBack)
  titlePage(() => vm.title)
  return vm
}
export type KnowledgeCenterBenefitsCtrl = ReturnType<typeof KnowledgeCenterBenefitsCtrl>
