import { computed, reactive, watch } from 'vue'
import { focusNewPage } from '@/core/focusPage'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { leadBack, leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { ArticleAttachment, KnowledgeCenterArticle } from '@/modules/support/supportService'

/** What the client offers its members, article by article. Other screens open a single one. */
export function KnowledgeCenterBenefitsCtrl(services: Services, { params }: ScreenInputs) {
  const { deviceService, printerService, supportService } = services
  const newest = latest()
  const isSingle = !!params.articleId

  const vm = reactive({
    section: loading(async () => {
      const { articles: { articles } } = await supportService.getArticlesBySection(Number(params.sectionId))
      const wanted = articles.find(({ id }) => id === params.articleId)
      if (wanted) void openArticle(wanted)
      return articles
    }),
    failure: translateMarkup('An error occurred while getting knowledge center details. [[startAnchor]] Please refresh [[endAnchor]] If problem persists, please contact us at [[email]]'),
    article: undefined as KnowledgeCenterArticle | undefined,
    attachments: [] as ArticleAttachment[],
    attachmentsFailed: false,
    searchTerm: '',
    /** What the results are about. */
    searched: '',
    results: undefined as KnowledgeCenterArticle[] | undefined,
    searchFailed: false,
    isLoading: false,
    title: computed((): string => vm.article?.name ?? translate(vm.results ? 'Search Results' : 'My Benefits')),
    isBack: computed((): boolean => isSingle || !!vm.article || !!vm.results),
    openArticle, search, goBack,
    openTicket: () => { void leaveFor('support_email') },
    openAttachment: ({ content_url }: ArticleAttachment) => { openAddress(content_url, deviceService.isMobileApp ? '_system' : '_blank') },
    print: ({ content_url, file_name }: ArticleAttachment) => { void printerService.printImage(content_url, file_name) },
  })

  async function openArticle(article: KnowledgeCenterArticle) {
    Object.assign(vm, { article, attachments: [], attachmentsFailed: false, isLoading: true })
    window.scrollTo(0, 0)
    void focusNewPage()
    try {
      vm.attachments = (await newest(supportService.getArticleAttachments(article.id))).attachments
    } catch { vm.attachmentsFailed = true }
    vm.isLoading = false
  }

  async function search() {
    const term = vm.searchTerm.trim()
    if (!term) return
    Object.assign(vm, { article: undefined, results: [], searched: term, searchFailed: false, isLoading: true })
    try {
      vm.results = (await newest(supportService.searchArticles(term))).articles.results
    } catch { vm.searchFailed = true }
    vm.isLoading = false
  }

  function goBack() {
    if (isSingle) return void leadBack('programs')
    if (vm.article) vm.article = undefined
    else Object.assign(vm, { results: undefined, searchTerm: '' })
    void focusNewPage()
  }

  watch(() => vm.title, (title) => { Orvia.rootScope.pageTitle = title }, { immediate: true })
  return vm
}
export type KnowledgeCenterBenefitsCtrl = ReturnType<typeof KnowledgeCenterBenefitsCtrl>
