import { onScopeDispose, watch } from 'vue'
import { goBack } from './goBack'
import type { Wizard } from './useWizard'
import { canGoBack } from './wayBack'

/**
 * The browser's and the phone's own Back do what the arrow on the page does; from the first page they leave. One more
 * entry in the history stands for all pages behind the first.
 */
export function followBrowserBack(wizard: Wizard) {
  let hasEntry = false
  const isFirst = () => wizard.cursor === 0
  const keepEntry = () => {
    if (hasEntry || isFirst()) return
    hasEntry = true
    history.pushState(null, '', location.href)
  }
  const stop = watch(() => wizard.cursor, keepEntry, { immediate: true })

  function onBack() {
    if (!hasEntry) return
    hasEntry = false
    if (isFirst()) return history.back()
    if (!wizard.ajaxLoading && canGoBack({ ...wizard, isInvited: !!wizard.inviteToken })) goBack(wizard)
    if (!wizard.isGone) keepEntry()
  }
  addEventListener('popstate', onBack)
  onScopeDispose(() => {
    stop()
    removeEventListener('popstate', onBack)
  })
}
