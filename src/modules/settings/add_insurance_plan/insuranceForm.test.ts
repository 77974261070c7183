/*
 * Checks how form data becomes request bodies for new and changed plans, and how the current
 * primary plan is found. The cases spread a small change over a shared plan or record and compare
 * the whole result. `toEqual` treats a property that is `undefined` like an absent one, so these
 * tests don't tell the two apart.
 */
import { expect, test } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import type { MemberInsurance } from '../insurance/insurancePayorsService'
import type { MemberPayor } from '../insurance/payorService'
import { OTHER } from '../modals/insurance/InsurancePlanPayorModalCtrl'
import { changedEntry, changedPlan, currentPlansOf, dataOf, emptyData, newEntry } from './insuranceForm'

const { INSURANCE_STATUS: [CURRENT, HISTORIC], INSURANCE_TIER: [PRIMARY, SECONDARY] } = OV_CONSTANTS
const withoutLogin = { is_rsa_encrypted: false }
/**
 * Has no tier of its own, so each case below decides where the tier comes from.
 */
const gold = {
  ...emptyData(), payor: { id: 72, name: 'Corwen' }, healthInsurancePlan: { id: 722, name: 'Gold' }, member_insurance_id: 'CW12',
  insuranceStatus: CURRENT,
}

// The order is answer, form, primary tier, while a past plan gets none. The first row also guards
// the `??` in `newEntry`: an answer of 0 must win over the secondary tier in the form, which `||`
// would let through.
test.each([
  ['the answer about the plan to replace', { insuranceTier: SECONDARY }, PRIMARY!.id, { plan_id: 722, tier: PRIMARY!.id, insurance_status: 1 }],
  ['the form', { insuranceTier: SECONDARY }, undefined, { plan_id: 722, tier: SECONDARY!.id, insurance_status: 1 }],
  ['nobody: it is the primary one', {}, undefined, { plan_id: 722, tier: PRIMARY!.id, insurance_status: 1 }],
  ['nobody, for a past plan', { insuranceStatus: HISTORIC }, undefined, { plan_id: 722, tier: undefined, insurance_status: 2 }],
  ['nobody, for a typed plan', { healthInsurancePlan: OTHER, insurancePlanName: 'Own' }, undefined, { plan_id: -1, name: 'Own', tier: PRIMARY!.id, insurance_status: 1 }],
])('a new plan\'s tier comes from %s', (_, special, answer, plan) => {
  expect(newEntry({ ...gold, ...special }, withoutLogin, answer).plan).toEqual(plan)
})

test('an insurer that isn\'t in the list goes by its name, without a plan', () => {
  expect(newEntry({ ...emptyData(), payorName: 'Zeta', member_insurance_id: 'Z123' }, withoutLogin))
    .toEqual({ payor: 'Zeta', member_insurance_id: 'Z123', is_rsa_encrypted: false })
})

// 0 has to pass the filter in `currentPlansOf`, which drops `undefined` alone.
test.each([0, '0'])('the primary plan is known by its tier, a number or a text: %o', (plan_tier_raw) => {
  const plan = { plan_tier_raw } as MemberInsurance
  expect(currentPlansOf([plan])).toEqual({ count: 1, primary: plan, secondary: undefined })
})

/**
 * Status counts from 1 and tier from 0: status 2 is the second entry, `HISTORIC`, and tier 1 is
 * the second entry, `SECONDARY`.
 */
const record: MemberPayor = { id: 31, payor: 'Corwen', member_insurance_id: 'CW12', plan: { id: 5, name: 'Gold', tier: 1, insurance_status: 2 } }

// The plan's status is sent even when nothing has changed, the member ID only when it differs from
// the record's. As the record is historic, its tier is left out unless the plan counts as expired.
test.each([
  ['nothing', {}, false, { plan: { tier: undefined, insurance_status: 2 } }],
  ['nothing of an expired plan', {}, true, { plan: { tier: SECONDARY!.id, insurance_status: 2 } }],
  ['the member ID', { member_insurance_id: 'CW99' }, false, { member_insurance_id: 'CW99', plan: { tier: undefined, insurance_status: 2 } }],
])('what is sent when a member has changed %s', (_, change, isExpired, sent) => {
  const data = { ...dataOf(record), ...change }
  expect(changedEntry(data, record, withoutLogin, changedPlan(data, isExpired))).toEqual({ payor: 31, ...withoutLogin, ...sent })
})
