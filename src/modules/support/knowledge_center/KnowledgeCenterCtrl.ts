/*
 * Runs the help library as one page whose `view` changes while `vm` remembers the way there.
 * `library` holds the categories; `shelf` holds the content of whatever is open and is read from
 * `searched`, `visited` and `category`, in that order of precedence. These must therefore be set
 * before the shelf loads. Breadcrumb and "Back" are derived from the same state, and links in the
 * address are followed as the data arrives.
 */
import { computed, reactive, watch } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont, THEME_CONSTANTS } from '@/core/edition'
import { focusNewPage } from '@/core/focusPage'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import type { KnowledgeCenterArticle, KnowledgeCenterCategory, KnowledgeCenterSection } from '../supportService'
import { libraryFailure } from './libraryFailure'

export interface Category extends KnowledgeCenterCategory {
  icon: string
  /** Requested as soon as the categories have loaded; undefined if that failed. */
  sections: Promise<KnowledgeCenterSection[] | undefined>
}
/**
 * One shape serves three cases: a category fills only `sections`, a search only `articles`, and an
 * open section can fill both.
 */
interface Shelf {
  sections: KnowledgeCenterSection[]
  articles: KnowledgeCenterArticle[]
  /** The error, if the sections or the articles couldn't be loaded. */
  missing?: unknown
}
/** What the page shows: `nothing` after a search was cleared. */
type View = 'categories' | 'category' | 'section' | 'article' | 'results' | 'nothing'

const { KNOWLEDGE_CENTER_MIXPANEL_TEXT } = OV_CONSTANTS
/** Pages to which "Back" returns at once, not by way of sections. */
const ASIDES = ['other_support_detail_section', 'billing_insurance', 'facility_profile']

/** The help library: categories, nested sections and articles. */
export function KnowledgeCenterCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, dynamicSettingsService, loginFactory, mixPanelService, supportService } = services
  const { back } = readWayBack()
  /** A search that the address asks for. */
  const wanted = commonUtils.sanitizeInput(String(params.search ?? '')).trim()

  // `library` and `shelf` load at the start without a call from here. For a search in the address,
  // that first load of `shelf` is the request, so `search` must not run as well or it would go out
  // twice.
  const vm = reactive({
    view: (wanted ? 'results' : 'categories') as View,
    library: loading(readLibrary),
    /** What the open category or section holds, or what was found. */
    shelf: loading(readShelf),
    failure: libraryFailure('An error occurred while getting knowledge center details. [[startAnchor]]Please refresh[[endAnchor]]. If problem persists, please contact us at [[email]]'),
    category: undefined as Category | undefined,
    /** The sections that lead to the open one, which is the last. */
    visited: [] as KnowledgeCenterSection[],
    article: undefined as KnowledgeCenterArticle | undefined,
    searchTerm: wanted,
    /** The text that the results are for. */
    searched: wanted,
    isBack: !!back,
    /** Whether "Back" leaves the knowledge center. */
    isFirst: computed((): boolean => vm.view === 'categories' || ASIDES.includes(back!)),
    offersSupport: true,
    breadcrumb: computed(() => waysBack()),
    selectCategory, openSection, openArticle, clearSearch, goBack,
    visitSearch: () => { mixPanelService.trackEvent('Clicked Search Field') },
    enterSearch() {
      mixPanelService.trackEvent('Entered Knowledge Center Search')
      void search()
    },
    openChat: () => loginFactory.liveChat(),
    openTicket: () => { void openPage('support_email') },
    scheduleCall: () => { void openPage('support_schedule_call') },
  })

  // Velmont gets the name inside the event; the other editions get one fixed event with the name
  // and type as properties.
  function track(name: string, type: string) {
    if (isVelmont()) mixPanelService.trackEvent(`Clicked ${name}`)
    else mixPanelService.trackEvent(KNOWLEDGE_CENTER_MIXPANEL_TEXT, { name, type })
  }
  function show(view: View) {
    vm.view = view
    window.scrollTo(0, 0)
    void focusNewPage()
  }

  // Passes a failure on to its caller: `readLibrary` turns it into undefined, while `readShelf`
  // lets it become the shelf's error.
  const sectionsOf = async ({ id }: KnowledgeCenterCategory) => (await supportService.getSections(id)).sections.sections

  async function readLibrary(): Promise<Category[]> {
    const { knowledge_center_images: icons } = THEME_CONSTANTS.THEME_URLS
    const { categories: { categories } } = await supportService.getCategories()
    // The icons repeat when there are more categories than icons: with three icons, the category
    // at index 3 gets icon 0 again. The requests for sections all start here and aren't awaited,
    // so a slow one doesn't hold up the library. Catching each failure also prevents unhandled
    // rejections.
    const library = categories.map((category, index) => ({
      ...category, icon: icons[index % icons.length]!, sections: sectionsOf(category).catch(() => undefined),
    }))
    const linked = library.find(({ id }) => isSameId(id, params.category_id))
    // Only the linked category is waited for, as its sections are needed to find the linked one.
    // If they failed, the link leads to the category alone.
    const sections = await linked?.sections
    // The member may have opened something else during the wait, and the link must not pull them
    // away from it.
    if (linked && vm.view === 'categories') followLink(linked, sections)
    return library
  }

  async function readShelf(): Promise<Shelf> {
    const { category, searched } = vm
    // A search comes first because `category` and `visited` may still be set from before it.
    if (searched) return { sections: [], articles: (await supportService.searchArticles(searched)).articles.results }
    const section = vm.visited.at(-1)
    if (section) {
      let missing: unknown
      // Turns a failed request into an empty list and remembers the error, so that `Promise.all`
      // still delivers the other list.
      const unlessMissing = <T>(asked: Promise<T[]>) => asked.catch((error: unknown): T[] => {
        missing = error
        return []
      })
      const [sections, articles] = await Promise.all([
        section.has_nested_sections
          ? unlessMissing(supportService.getSections(section.category_id, section.id).then((found) => found.sections.sections)) : [],
        unlessMissing(supportService.getArticlesBySection(section.id).then((found) => found.articles.articles)),
      ])
      // With one article and failed sections, the article is returned along with `missing`. With
      // nothing to show, the error is thrown. A section that is empty without any failure simply
      // gives an empty shelf.
      if (missing && !sections.length && !articles.length) throw missing
      return { sections, articles, missing }
    }
    // Reuses the request made with the library, waiting for it if necessary. Only undefined, the
    // mark of a failure, leads to a new request; an empty list is a valid answer.
    return { sections: category ? await category.sections ?? await sectionsOf(category) : [], articles: [] }
  }
  function showShelf(view: 'category' | 'section' | 'results') {
    // Clears the old content first, so that it doesn't appear under the new view.
    vm.shelf.data = undefined
    show(view)
    void vm.shelf.load()
  }

  function showCategories() {
    if (vm.searched) forgetSearch()
    vm.visited = []
    vm.category = undefined
    show('categories')
  }
  function selectCategory(category: Category) {
    track(category.name, 'Category')
    showCategory(category)
  }
  // Opens a category without tracking it as a selection, for "Back" and the breadcrumb;
  // `selectCategory` adds the tracking.
  function showCategory(category: Category) {
    Object.assign(vm, { category, visited: [] })
    showShelf('category')
  }

  /** Opens a section inside the open one, or returns to one above it. */
  function openSection(section: KnowledgeCenterSection) {
    // With A, B and C visited, opening B finds depth 1, keeps A and adds B, which gives A, B. An
    // unknown D gives depth -1 and is appended: A, B, C, D.
    const depth = vm.visited.findIndex(({ id }) => id === section.id)
    vm.visited = [...depth < 0 ? vm.visited : vm.visited.slice(0, depth), section]
    track(section.name, 'Section')
    showShelf('section')
  }

  // Leaves `searched`, `visited` and the shelf as they are, so "Back" can show the previous list
  // without loading it.
  function openArticle(article: KnowledgeCenterArticle) {
    track(isVelmont() ? article.name : article.title, 'Article')
    vm.article = article
    show('article')
  }

  const trackSearch = (name: string) => { mixPanelService.trackEvent(KNOWLEDGE_CENTER_MIXPANEL_TEXT, { name, type: 'Article Search' }) }
  async function search() {
    const term = vm.searchTerm.trim()
    if (!term) return
    trackSearch(term)
    Object.assign(vm, { searched: term, searchTerm: term })
    // Write the search into the address first, so that "Back" from an article leads to the results.
    if (params.search !== term) await noteInAddress({ search: term })
    showShelf('results')
  }
  // Leaves the view alone; the caller has to choose what shows next.
  function forgetSearch() {
    Object.assign(vm, { searched: '', searchTerm: '' })
    void noteInAddress({ search: null })
  }
  function clearSearch() {
    if (!vm.searched) return
    forgetSearch()
    if (vm.view !== 'article') return show('nothing')
    // The article stays open, but its breadcrumb no longer shows the way that led to it.
    Object.assign(vm, { category: undefined, visited: [] })
  }

  // Lists the way from "Support" to the current view. An entry without `open` is the place where
  // the member already is. For an article in section Billing of category FAQs it gives Support,
  // FAQs, Billing and the title. Billing then only switches the view, since the shelf still holds
  // it, while a section further up is loaded again.
  function waysBack(): { text: string, /** The name in analytics, where it differs from `text`. */ name?: string, event?: string, open?(): void }[] {
    const { article, category, searched, view, visited } = vm
    if (view === 'categories') return []
    const isDeeper = view === 'section' || view === 'article'
    const within = searched
      ? [{ text: translate('Search Results'), open: isDeeper ? () => show('results') : undefined }]
      : [
          ...category ? [{ text: category.name, event: `Clicked ${category.name}`, open: isDeeper ? () => showCategory(category) : undefined }] : [],
          ...isDeeper ? visited.map((section, index) => ({
            text: section.name, event: `Clicked ${section.name}`,
            open: index < visited.length - 1 ? () => openSection(section)
              : view === 'article' ? () => show('section') : undefined,
          })) : [],
        ]
    return [{ text: translate('Support'), event: 'Clicked Support', open: showCategories }, ...within, ...view === 'article' ? [{ text: article!.title, name: article!.name }] : []]
  }

  // From an article it returns to the results or the section it was opened from. From a section it
  // goes straight to the category, even if other sections lie between.
  function goBack() {
    if (ASIDES.includes(back!)) return void leadBack('support')
    if (isVelmont()) mixPanelService.trackEvent('Clicked Back')
    if (vm.view === 'categories') void leadBack('support')
    else if (vm.view === 'section') showCategory(vm.category!)
    else if (vm.view === 'article' && (vm.searched || vm.visited.length)) show(vm.searched ? 'results' : 'section')
    else showCategories()
  }

  /** Opens what the page's link names: a category, or a section of it. */
  function followLink(category: Category, sections: KnowledgeCenterSection[] = []) {
    // `openSection` only extends `visited`, so the category must be set first for the breadcrumb
    // and "Back".
    vm.category = category
    const section = sections.find(({ id }) => isSameId(id, params.section_id))
    if (section) openSection(section)
    else selectCategory(category)
  }
  /** Opens the linked article once, even if its section only loads at a second try. */
  const stopFollowing = watch(() => vm.shelf.data, (shelf) => {
    // The shelf is undefined between loads and may lack the article, in which case the watcher
    // keeps waiting. Stopping it before opening means that a later reload can't open the article
    // again.
    const article = shelf?.articles.find(({ id }) => isSameId(id, params.articleId))
    if (!article || vm.view !== 'section') return
    stopFollowing()
    openArticle(article)
  })

  // Only guests need this request. Until it is answered, or if it fails, support stays on offer.
  if (appStorage.get('is_guest_session', false)) {
    dynamicSettingsService.clientFeatures()
      .then(({ guest_user_settings }) => { vm.offersSupport = !guest_user_settings?.disable_support_section }, () => {})
  }
  // Drops the leading "Support" and joins the rest, for example "Knowledge Center - FAQs -
  // Billing". It runs at once too, so the categories page gets its name without a first change.
  watch(() => vm.breadcrumb, (ways) => {
    if (isVelmont()) commonUtils.updateMixpanelText('Support', ['Knowledge Center', ...ways.slice(1).map(({ name, text }) => name ?? text)].join(' - '))
  }, { immediate: true })
  backBySteps(() => vm.isFirst, goBack)
  if (wanted) trackSearch(wanted)
  return vm
}
export type KnowledgeCenterCtrl = ReturnType<typeof KnowledgeCenterCtrl>
