/*
 * Presses each button of the two introduction dialogs and checks the analytics event and the
 * handler that runs. Both dialogs get the same content, so differences in the event names come
 * from the dialogs themselves.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import '@/services'
import { behaviours } from '../behaviours'
import ListViewExplainer from './list_view_explainer_modal.vue'
import SimpleExplainer from './simple_explainer_modal.vue'

const simple = { template: SimpleExplainer, body: { paragraphs: [] } }
const list = { template: ListViewExplainer, body: { sectionsList: [] } }

// Event names are built from the untranslated "Labs" and "Start", not from the Spanish texts. The
// list dialog counts its buttons as Yes and No instead, and the names must match to the space.
test.each([
  ['by its words', simple, '#primary-btn-id', 'Onboarding - Labs - Clicked Start', 'start'],
  ['as a yes', list, '#primary-btn-id', 'Onboarding - Explore Labs Yes', 'start'],
  ['as a no', list, '#secondary-btn-id', 'Onboarding - Explore Labs No', 'later'],
  ['the cross', simple, '#close-modal', 'Onboarding - Labs  - Clicked X', 'cross'],
])('what members press is counted %s', async (_, { template, body }, button, event, pressed) => {
  const press = vi.fn()
  const trackEvent = vi.spyOn(Orvia.services.mixPanelService, 'trackEvent').mockReturnValue(undefined)
  const content = {
    heading: { text: 'Análisis', mixpanelText: 'Labs' }, body,
    closeButton: { text: 'Empezar', mixpanelText: 'Start', onClick: () => press('start') },
    dismissButton: { text: 'Luego', mixpanelText: 'Later', onClick: () => press('later') },
    onCrossClick: () => press('cross'),
  }
  const shown = mount(template as typeof SimpleExplainer, {
    props: { vm: { content } as never }, global: { mocks: { $t: translate }, plugins: [behaviours] },
  })
  await shown.get(button).trigger('click')
  await flushPromises()
  // Only the last event is compared, so events tracked before the press don't matter.
  expect(trackEvent.mock.lastCall?.[0]).toBe(event)
  // Exactly one handler may run, and only once.
  expect(press.mock.calls).toEqual([[pressed]])
})
