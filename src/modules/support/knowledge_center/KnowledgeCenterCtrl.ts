import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { focusNewPage } from '@/core/focusPage'
import { latest } from '@/core/latest'
import { openAddress } from '@/core/native/openAddress'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import type { Markup } from '@/core/texts/markup'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import type {
  ArticleAttachment, KnowledgeCenterArticle, KnowledgeCenterCategory, KnowledgeCenterSection,
} from '../supportService'

export interface Category extends KnowledgeCenterCategory { icon: string, /** Absent while they could not be loaded. */ sections?: KnowledgeCenterSection[] }
/** What stands on the page; a cleared search leaves only the way back. */
type View = 'categories' | 'category' | 'section' | 'article' | 'results' | 'nothing'

const { KNOWLEDGE_CENTER_MIXPANEL_TEXT, settings } = OV_CONSTANTS
/** Whoever comes from there goes back at once. */
const ASIDES = ['other_support_detail_section', 'billing_insurance', 'facility_profile']

/** The library of help: categories, their sections, which may hold others, and articles. */
export function KnowledgeCenterCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, deviceService, dynamicSettingsService, loginFactory, mixPanelService, printerService, supportService } = services
  const newest = latest()
  const { back } = readWayBack()

  const vm = reactive({
    view: 'categories' as View,
    /** The categories are there. */
    isReady: false,
    isLoading: false,
    errorMessage: undefined as Markup | undefined,
    categories: [] as Category[],
    category: undefined as Category | undefined,
    /** The sections that lead to the open one, which is the last. */
    visited: [] as KnowledgeCenterSection[],
    nestedSections: [] as KnowledgeCenterSection[],
    articles: [] as KnowledgeCenterArticle[],
    article: undefined as KnowledgeCenterArticle | undefined,
    attachments: [] as ArticleAttachment[],
    searchTerm: '',
    /** What the results are about. */
    searched: '',
    searchFailed: false,
    isBack: !!back,
    offersSupport: true,
    breadcrumb: computed(() => waysBack()),
    load, selectCategory, openSection, openArticle, search, clearSearch, goBack,
    openAttachment: ({ content_url }: ArticleAttachment) => { openAddress(content_url, deviceService.isMobileApp ? '_system' : '_blank') },
    print: ({ content_url, file_name }: ArticleAttachment) => { printerService.printImage(content_url, file_name) },
    openChat: () => loginFactory.liveChat(),
    openTicket: () => { void openPage('support_email') },
    scheduleCall: () => { void openPage('support_schedule_call') },
  })

  function track(name: string, type: string) {
    if (isVelmont()) mixPanelService.trackEvent(`Clicked ${name}`)
    else mixPanelService.trackEvent(KNOWLEDGE_CENTER_MIXPANEL_TEXT, { name, type })
  }
  function show(view: View) {
    vm.errorMessage = undefined
    vm.view = view
    window.scrollTo(0, 0)
    void focusNewPage()
  }

  /** Asks for what the view shows; an answer for a view that was left is dropped. */
  async function fill<T>(ask: Promise<T>, take: (answer: T) => void) {
    vm.isLoading = true
    try { take(await newest(ask)) } catch (error) { failed(error) }
    vm.isLoading = false
  }
  function failed(error: unknown) {
    vm.errorMessage = translateMarkup((error as ApiError).status === settings.BAD_REQUEST
      ? 'An error occurred while getting knowledge center details. [[startAnchor]]Please refresh[[endAnchor]]. If problem persists, please contact us at [[email]]'
      : 'An error occurred while logging in. Please contact us at [[email]]')
  }

  function showCategories() {
    if (vm.searched) forgetSearch()
    vm.visited = []
    vm.category = undefined
    show('categories')
  }
  function selectCategory(category: Category) {
    track(category.name, 'Category')
    vm.category = category
    vm.visited = []
    show('category')
    if (!category.sections) {
      void fill(supportService.getSections(category.id), ({ sections: { sections } }) => { vm.category!.sections = sections })
    }
  }

  /** Within the open one, or again one that leads to it. */
  async function openSection(section: KnowledgeCenterSection) {
    const depth = vm.visited.findIndex(({ id }) => id === section.id)
    vm.visited = [...depth < 0 ? vm.visited : vm.visited.slice(0, depth), section]
    track(section.name, 'Section')
    Object.assign(vm, { nestedSections: [], articles: [] })
    show('section')
    await fill(Promise.all([
      section.has_nested_sections ? supportService.getSections(section.category_id, section.id) : undefined,
      supportService.getArticlesBySection(section.id),
    ]), ([nested, found]) => {
      vm.nestedSections = nested?.sections.sections ?? []
      vm.articles = found.articles.articles
    })
  }

  async function openArticle(article: KnowledgeCenterArticle) {
    track(isVelmont() ? article.name : article.title, 'Article')
    Object.assign(vm, { article, attachments: [] })
    show('article')
    await fill(supportService.getArticleAttachments(article.id), ({ attachments }) => { vm.attachments = attachments })
  }

  async function search(text = vm.searchTerm) {
    const term = text.trim()
    if (!term) return
    mixPanelService.trackEvent(KNOWLEDGE_CENTER_MIXPANEL_TEXT, { name: term, type: 'Article Search' })
    if (params.search !== term) void noteInAddress({ search: term })
    Object.assign(vm, { searched: term, searchTerm: term, searchFailed: false, articles: [], isLoading: true })
    show('results')
    try {
      vm.articles = (await newest(supportService.searchArticles(term))).articles.results
    } catch { vm.searchFailed = true }
    vm.isLoading = false
  }
  function forgetSearch() {
    Object.assign(vm, { searched: '', searchTerm: '' })
    void noteInAddress({ search: null })
  }
  function clearSearch() {
    if (!vm.searched) return
    forgetSearch()
    show('nothing')
  }

  function waysBack(): { text: string, open?(): void }[] {
    const { article, category, searched, view, visited } = vm
    if (view === 'categories') return []
    const isDeeper = view === 'section' || view === 'article'
    const within = searched
      ? [{ text: translate('Search Results'), open: isDeeper ? () => { vm.view = 'results' } : undefined }]
      : [
          ...category ? [{ text: category.name, open: isDeeper ? () => selectCategory(category) : undefined }] : [],
          ...isDeeper ? visited.map((section, index) => ({
            text: section.name,
            open: index < visited.length - 1 ? () => { void openSection(section) }
              : view === 'article' ? () => show('section') : undefined,
          })) : [],
        ]
    return [{ text: translate('Support'), open: showCategories }, ...within, ...view === 'article' ? [{ text: article!.title }] : []]
  }

  function goBack() {
    if (ASIDES.includes(back!)) return void leadBack('support')
    if (isVelmont()) mixPanelService.trackEvent('Clicked Back')
    if (vm.view === 'categories') void leadBack('support')
    else if (vm.view === 'section') selectCategory(vm.category!)
    else if (vm.view === 'article') show(vm.searched ? 'results' : 'section')
    else showCategories()
  }

  /** A link may name the category, its section, and an article, which opens once. */
  async function followLink() {
    const category = vm.categories.find(({ id }) => String(id) === String(params.category_id))
    if (!category) return
    vm.category = category
    const section = category.sections?.find(({ id }) => String(id) === String(params.section_id))
    if (!section) return selectCategory(category)
    await openSection(section)
    const article = vm.articles.find(({ id }) => id === Number(params.articleId))
    if (article) await openArticle(article)
  }

  async function load() {
    const { knowledge_center_images: icons } = THEME_CONSTANTS.THEME_URLS
    const library = latest()
    Object.assign(vm, { isReady: false, errorMessage: undefined })
    try {
      const { categories: { categories } } = await library(supportService.getCategories())
      const sections = await library(Promise.all(categories.map(({ id }) => supportService.getSections(id).catch(failed))))
      vm.categories = categories.map((category, index) => ({
        ...category, icon: icons[index % icons.length]!, sections: sections[index]?.sections.sections,
      }))
      if (vm.view === 'categories') void followLink()
    } catch (error) { failed(error) }
    vm.isReady = true
  }

  if (appStorage.get('is_guest_session', false)) {
    dynamicSettingsService.clientFeatures()
      .then(({ guest_user_settings }) => { vm.offersSupport = !guest_user_settings?.disable_support_section }, () => {})
  }
  watch(() => vm.breadcrumb, (ways) => {
    if (isVelmont()) commonUtils.updateMixpanelText('Support', ['Knowledge Center', ...ways.slice(1).map(({ text }) => text)].join(' - '))
  }, { immediate: true })
  const wanted = commonUtils.sanitizeInput(String(params.search ?? ''))
  if (wanted) void search(wanted)
  void load()
  return vm
}
export type KnowledgeCenterCtrl = ReturnType<typeof KnowledgeCenterCtrl>
