import { computed, nextTick, reactive, watch } from 'vue'
import { backBySteps } from '@/core/backBySteps'
import { focusPage } from '@/core/focusPage'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

/** The filters beside a list. On the phone they have the page to themselves, under a heading of their own, and "Back" leads to the list. */
export function filterPanel(list: string, filters: string, close?: () => void) {
  const panel = reactive({
    isOpen: false,
    heading: computed((): string => translate(panel.isOpen ? filters : list)),
    async show(isOpen = true) {
      panel.isOpen = isOpen
      Orvia.rootScope.pageTitle = panel.heading
      scrollTo({ top: 0 })
      await nextTick()
      // On wide screens the filters stand beside the list and keep the focus.
      if (Orvia.rootScope.isMobileView) focusPage()
    },
  })
  const leave = close ?? (() => void panel.show(false))
  backBySteps(() => !panel.isOpen, leave)
  // A tablet that is turned may have room for both list and filters, so the panel closes.
  watch(() => Orvia.rootScope.isMobileView, () => { if (panel.isOpen) leave() })
  return panel
}
