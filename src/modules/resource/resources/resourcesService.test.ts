/*
 * Checks that null answers from the platform become empty lists in the resource and COVID-19
 * content services.
 */
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import '../content/covidContentService'
import './resourcesService'

test('a client that has filled in nothing has empty lists, also where the platform sends null', async () => {
  // `inBackground` returns the same object, so the services' chained calls reach `get`, which
  // answers null to each of them.
  const part = { inBackground: () => part, get: async () => null }
  Orvia.service('Divurodarez', () => ({ one: () => part }) as never)
  const { covidContentService, resourcesService } = Orvia.services
  const query = { resource_type: 'program', get_no_category_resource: true } as const
  expect(await Promise.all([
    resourcesService.getCategoriesForClient(query), resourcesService.getResourcesInCategoryForClient(query), covidContentService.getContentList(),
  ])).toEqual([[], [], []])
})
