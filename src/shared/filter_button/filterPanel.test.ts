/*
 * Opens the filters in the mobile view, switches to the wide view and checks that the panel closes
 * and the list's title returns.
 */
import { effectScope, nextTick } from 'vue'
import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import { filterPanel } from './filterPanel'

test('on a tablet that is turned the list is back, under its own title', async () => {
  Orvia.rootScope.isMobileView = true
  const scope = effectScope()
  const panel = scope.run(() => filterPanel('Labs', 'Labs Filters'))!
  await panel.show()
  expect(Orvia.rootScope.pageTitle).toBe('Labs Filters')
  Orvia.rootScope.isMobileView = false
  // The panel's watcher runs in Vue's next flush, not at the assignment, so checking without this
  // wait would still find the panel open.
  await nextTick()
  expect([panel.isOpen, Orvia.rootScope.pageTitle]).toEqual([false, 'Labs'])
  scope.stop()
})
