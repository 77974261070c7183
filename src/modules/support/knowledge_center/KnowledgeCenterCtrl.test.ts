/*
 * Runs the controller against the services in `Orvia.services`, with their requests replaced by
 * prepared answers. Each controller is created in an `effectScope`, because it sets up watchers
 * and computed values outside a component. The tests let pending promises settle with
 * `flushPromises` and then read `vm`, mostly to see how late, failed or linked content changes the
 * view.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { KnowledgeCenterCtrl } from './KnowledgeCenterCtrl'

test('sections that are late or missing keep no other category waiting', async () => {
  const { supportService } = Orvia.services
  // The order of the ids matters: sections are requested in this order, so category 7 gets the
  // answer that never comes, 5 gets Billing and 6 gets the failure.
  vi.spyOn(supportService, 'getCategories').mockResolvedValue({ categories: { categories: [7, 5, 6].map((id) => ({ id, name: `${id}` })) } })
  const billing = { id: 1, name: 'Billing', category_id: 5 }
  const answers = [new Promise<never>(() => {}), Promise.resolve({ sections: { sections: [billing] } }), Promise.reject(new Error('lost'))]
  const getSections = vi.spyOn(supportService, 'getSections').mockImplementation(() => answers.shift()!)
  const vm = effectScope().run(() => KnowledgeCenterCtrl(Orvia.services, { params: {} }))!
  await flushPromises()
  // The library has loaded although the sections of its first category are still pending.
  const [, ready, failed] = vm.library.data!
  vm.selectCategory(ready!)
  await flushPromises()
  expect(vm.shelf.data!.sections).toEqual([billing])

  // The fourth answer is for the failed category, whose sections are requested again when it is
  // selected. The category that was ready reuses its first answer, which makes three requests at
  // the start and one retry.
  answers.push(Promise.resolve({ sections: { sections: [] } }))
  vm.selectCategory(failed!)
  await flushPromises()
  expect(vm.shelf.data!.sections).toEqual([])
  expect(getSections).toHaveBeenCalledTimes(4)
})

test('a search that the address asks for goes out once', async () => {
  const { supportService } = Orvia.services
  vi.spyOn(supportService, 'getCategories').mockRejectedValue(new Error('lost'))
  const searchArticles = vi.spyOn(supportService, 'searchArticles').mockResolvedValue({ articles: { results: [] } })
  const vm = effectScope().run(() => KnowledgeCenterCtrl(Orvia.services, { params: { search: ' bills' } }))!
  await flushPromises()
  // The blank before "bills" is trimmed, and the single inner list stands for a single call.
  expect([vm.view, searchArticles.mock.calls]).toEqual(['results', [['bills']]])
})

test('the article of a link opens once its section has arrived, if only at a second try, and outlasts a cleared search', async () => {
  const { supportService } = Orvia.services
  const article = { id: 9, title: 'Two Bills', name: 'Two Bills' }
  vi.spyOn(supportService, 'getCategories').mockResolvedValue({ categories: { categories: [{ id: 5, name: 'FAQs' }] } })
  vi.spyOn(supportService, 'getSections').mockResolvedValue({ sections: { sections: [{ id: 1, name: 'Billing', category_id: 5 }] } })
  // Only the first request for articles fails. The section has no nested ones, so nothing is left
  // to show and the shelf reports an error.
  vi.spyOn(supportService, 'getArticlesBySection').mockRejectedValueOnce(new Error('lost')).mockResolvedValue({ articles: { articles: [article] } })
  vi.spyOn(supportService, 'searchArticles').mockResolvedValue({ articles: { results: [article] } })
  const vm = effectScope().run(() => KnowledgeCenterCtrl(Orvia.services, { params: { category_id: '5', section_id: '1', articleId: 9 } }))!
  await flushPromises()
  expect([vm.view, !!vm.shelf.error]).toEqual(['section', true])
  // The retry brings the linked article, which then opens without a click.
  await vm.shelf.load()
  await flushPromises()
  expect(vm.view).toBe('article')
  vm.goBack()
  // Loading the shelf again delivers the same article, but the link has already been followed, so
  // the section stays open.
  await vm.shelf.load()
  await flushPromises()
  expect(vm.view).toBe('section')

  // Sets the search directly to imitate an article opened from results. Clearing it leaves neither
  // a search nor visited sections, so "Back" can only go to the categories.
  vm.searched = 'bill'
  vm.openArticle(article)
  vm.clearSearch()
  expect(vm.view).toBe('article')
  vm.goBack()
  expect(vm.view).toBe('categories')
})

test('the articles of a section show though the sections within it can\'t be loaded, which is said beside them', async () => {
  const { supportService } = Orvia.services
  const article = { id: 9, title: 'Two Bills', name: 'Two Bills' }
  const lost = new Error('lost')
  vi.spyOn(supportService, 'getCategories').mockResolvedValue({ categories: { categories: [] } })
  vi.spyOn(supportService, 'getSections').mockRejectedValue(lost)
  const getArticles = vi.spyOn(supportService, 'getArticlesBySection').mockResolvedValue({ articles: { articles: [article] } })
  const vm = effectScope().run(() => KnowledgeCenterCtrl(Orvia.services, { params: {} }))!
  // `has_nested_sections` makes the shelf ask for inner sections too, which is the request that
  // fails here.
  vm.openSection({ id: 1, name: 'Billing', category_id: 5, has_nested_sections: true })
  await flushPromises()
  expect(vm.shelf.data).toEqual({ sections: [], articles: [article], missing: lost })
  // With no articles either, the failure shows instead of an empty section.
  getArticles.mockResolvedValue({ articles: { articles: [] } })
  await vm.shelf.load()
  expect(vm.shelf.error).toBe(lost)
})
