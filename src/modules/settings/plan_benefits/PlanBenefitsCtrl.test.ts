/*
 * Checks which state the plan benefits page settles in for a given insurer, set of plans and route
 * parameters. One test body runs all rows, with plain objects in place of the services.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { leadOn } from '@/core/leadOn'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { PlanBenefitsCtrl } from './PlanBenefitsCtrl'

// Changes are allowed throughout, so only the insurer decides whether a member is led on to add
// one.
vi.mock('@/core/guard/mayChange', () => ({ mayChange: () => true }))
vi.mock('@/core/leadOn', () => ({ leadOn: vi.fn() }))

const withDocument = { plan_benefit_file: '/benefits.pdf' }
const toAdd = { isAddNewInsurance: 'true' }

// The last column lists only what differs from the defaults in the assertion, so {} means that
// none of the four things happens.
test.each<[string, boolean, object[], RouteParams, object]>([
  ['an insurer without a current plan leaves the way back', true, [], {}, { hasWayBack: true }],
  ['no insurer: members are asked to connect one', false, [], {}, { isNotConnected: true }],
  ['an employer\'s plan doesn\'t keep members from adding their own', false, [withDocument], toAdd, { leadsOn: true }],
  ['whoever has an insurer stays', true, [withDocument], toAdd, { opened: 1 }],
  ['a plan without a document', true, [{ plan_benefit_file: '' }], {}, {}],
  ['a plan that is gone', false, [withDocument], { planIndex: '1' }, {}],
])('%s', async (_, isConnected, current_plans, params, shown) => {
  // The mock is shared by the rows; a call from the third would otherwise count in the later ones.
  vi.mocked(leadOn).mockClear()
  const trackEvent = vi.fn()
  const profileService = { getProfile: () => Promise.resolve({ current_plans }), getPayor: () => isConnected }
  const vm = PlanBenefitsCtrl({ mixPanelService: { trackEvent }, profileService } as unknown as Services, { params })
  await flushPromises()
  const { hasWayBack, isNotConnected, patience } = vm
  patience.end()
  // `opened` is the number of tracked events.
  expect({ hasWayBack, isNotConnected, leadsOn: !!vi.mocked(leadOn).mock.calls.length, opened: trackEvent.mock.calls.length })
    .toEqual({ hasWayBack: false, isNotConnected: false, leadsOn: false, opened: 0, ...shown })
})
