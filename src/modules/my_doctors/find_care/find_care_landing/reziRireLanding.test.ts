import { expect, test } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { reziRireLandingCtrl } from './reziRireLandingCtrl'

test.each([[true, 4], [false, 1]])('who may not look for providers is offered emergency help alone; they may: %s', (read, ways) => {
  Orvia.rootScope.kinfoldSectionPermissions = { doctors: { read } } as never
  expect(reziRireLandingCtrl(Orvia.services).ways).toHaveLength(ways)
})
