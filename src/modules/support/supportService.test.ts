/*
 * Checks that the support service turns missing or null lists into empty ones, so that pages can
 * loop over them.
 */
import { expect, test } from 'vitest'
import type { Services } from '@/core/orvia'
import { SupportService } from './supportService'

const answering = (answer: unknown) => {
  // `inBackground()` returns the element itself, so the service's chain ends in `get()`, which
  // gives the same answer whatever the path or query.
  const element = { inBackground: () => element, get: async () => answer }
  return new SupportService({ Divurodarez: { one: () => element } } as unknown as Services)
}

test.each([
  ['articles', { articles: { articles: null, results: null } }],
  ['anything', { articles: null, sections: null, categories: null, events: null, attachments: null, category_choices: null }],
])('a platform without %s has empty lists, and fails no page', async (_, answer) => {
  const service = answering(answer)
  expect(await service.getCategories()).toEqual({ categories: { categories: [] } })
  expect(await service.getSections(1)).toEqual({ sections: { sections: [] } })
  expect(await service.getArticlesBySection(1)).toEqual({ articles: { articles: [] } })
  expect(await service.searchArticles('bill')).toEqual({ articles: { results: [] } })
  expect(await service.checkExistingCalendarEvents('2027-01-06')).toEqual({ events: { items: [] } })
  // Appointments come as a bare list without a wrapper, so here the whole answer is null.
  expect(await answering(null).getAppointments()).toEqual([])
})
