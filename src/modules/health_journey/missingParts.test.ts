import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { behaviours } from '@/shared/behaviours'
import '@/shared/filters/dates'
import ChallengeQuestions from './challenge_answers/challenge_questions.vue'
import { ChallengeQuestionsCtrl } from './challenge_answers/ChallengeQuestionsCtrl'
import './journeysService'
import RewardHistoryDetail from './rewards/reward_history_detail.vue'
import RewardPartnerDetail from './rewards/reward_partner_detail.vue'
import { RewardHistoryDetailCtrl } from './rewards/RewardHistoryDetailCtrl'
import { RewardPartnerDetailsCtrl } from './rewards/RewardPartnerDetailsCtrl'
import './rewards/rewardsService'

/** The record, and each variant of it with one part set to null. */
function* variantsOf(record: object): Generator<object> {
  yield record
  for (const [name, value] of Object.entries(record)) {
    const others = value && typeof value === 'object' ? [...variantsOf(value as object)].slice(1) : []
    for (const other of [null, ...others]) yield Array.isArray(record) ? record.map((one) => one === value ? other : one) : { ...record, [name]: other }
  }
}

const reward = { name: 'Pillow', image: null, about: 'Cool', reward_partner: { id: 2, name: 'Elm Street' } }
test.each([
  ['a claimed reward', RewardHistoryDetailCtrl, RewardHistoryDetail, {
    reward, points: 800, status_history: [{ status: 'Delivered', status_id: 4, created_at: '2027-01-05T14:00:00Z' }],
  }],
  ['a partner', RewardPartnerDetailsCtrl, RewardPartnerDetail, { name: 'Elm Street', about: 'Nearby', partner_benefits: [{ name: 'Delivery' }] }],
  ['a quiz', ChallengeQuestionsCtrl, ChallengeQuestions, [{ id: 1, question: 'When?', answers: [{ id: 2, answer: 'Today' }] }]],
])('no word stands for a missing part of %s', async (_, Ctrl, page, record) => {
  for (const answer of variantsOf(record)) {
    const call = { inBackground: () => call, get: async () => answer }
    vi.spyOn(Orvia.services.Divurodarez, 'one').mockReturnValue(call as never)
    const vm = effectScope().run(() => Ctrl(Orvia.services, { params: {} }))
    const shown = mount(page as typeof ChallengeQuestions, {
      props: { vm: vm as never },
      global: { mocks: { $t: translate, $filters: Orvia.filters, $rootScope: { imagesUrls: {} } }, plugins: [behaviours], stubs: ['top-banner', 'action-bar'] },
    })
    await flushPromises()
    expect(`${Orvia.rootScope.pageTitle} ${shown.text()}`, JSON.stringify(answer)).not.toMatch(/null|undefined/)
    shown.unmount()
  }
})
