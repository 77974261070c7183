/*
 * Checks that `getTodosList` gives callers two arrays even if the platform sends null for the
 * whole answer or for one list.
 */
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'

test('whoever has nothing to do gets empty lists, though the platform sends `null`', async () => {
  const { cacheService, onboardingService } = Orvia.services
  const todo = { title: 'view_insurance' }
  // The first call gets no answer object at all, the second an object with one null list.
  vi.spyOn(cacheService, 'cacheApiCall').mockResolvedValueOnce(null).mockResolvedValueOnce({ incomplete_task: [todo], completed_task: null })
  expect(await onboardingService.getTodosList()).toEqual({ incomplete_task: [], completed_task: [] })
  expect(await onboardingService.getTodosList()).toEqual({ incomplete_task: [todo], completed_task: [] })
})
