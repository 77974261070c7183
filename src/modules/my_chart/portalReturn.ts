import { removeAddressKeys } from '@/core/modal/removeAddressKeys'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { closeDemographicErrorModal, openMyChartDemographicErrorModal, openMyChartUnexpectedErrorModal } from './dialogs'

interface PortalError { demographic_error?: boolean, unauthorized?: boolean, token_error?: boolean, error?: boolean }

const FIRST = 1_000
const PAUSE = 15_000
const LAST = 300_000

/** Shows the error that the portal left in the address. Without one, looks for a new member of the family. */
export function handleMyChartErrorRedirection(address = location.href) {
  closeDemographicErrorModal()
  const text = new URLSearchParams(address.split('?')[1]).get('myChartError')
  if (!text) return void setTimeout(lookForNewMember, FIRST)
  // Remove the error once the page has read the address, so that a reload doesn't show it again.
  const clean = () => removeAddressKeys(['myChartError'])
  if (router.globals.transition) router.transitionService.onSuccess({}, clean, { invokeLimit: 1, priority: -200 })
  else clean()
  const { demographic_error, error, token_error, unauthorized } = parsed(text)
  if (demographic_error) openMyChartDemographicErrorModal()
  else if (unauthorized || token_error || error) openMyChartUnexpectedErrorModal()
}

function parsed(text: string): PortalError {
  try { return JSON.parse(text) as PortalError ?? {} } catch { return { error: true } }
}

/**
 * Linking the portal may add relatives within minutes, even some who are
 * in the family already. Waits for them, then checks for duplicates.
 */
async function lookForNewMember(waited: number | void) {
  const { appStorage, kinfoldAlertFactory, kinfoldService } = Orvia.services
  const count = waited ?? 0
  if (!appStorage.get('auth_token')) return
  // Clear the cached lists, so that an open Kinfold page reloads them.
  kinfoldService.clearKinfoldPromises()
  const members = await kinfoldService.refreshKinfoldSwitchChoices().catch(() => undefined)
  if (count >= LAST) return
  if (!members || members.length === 1) return void setTimeout(lookForNewMember, PAUSE, count + PAUSE)
  kinfoldAlertFactory.checkAndShowKfDuplicateAlertModal()
}
