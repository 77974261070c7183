import { removeAddressKeys } from '@/core/modal/removeAddressKeys'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { closeDemographicErrorModal, openMyChartDemographicErrorModal, openMyChartUnexpectedErrorModal } from './dialogs'

interface PortalError { demographic_error?: boolean, unauthorized?: boolean, token_error?: boolean, error?: boolean }

const FIRST = 1_000
const PAUSE = 15_000
const LAST = 300_000

/** Acts on the error that the portal left in the address. Without one, a new member may have come to the family. */
export function handleMyChartErrorRedirection(address = location.href) {
  closeDemographicErrorModal()
  const text = new URLSearchParams(address.split('?')[1]).get('myChartError')
  if (!text) return void setTimeout(lookForNewMember, FIRST)
  // Once the page has read it, so that a reload doesn't tell of it again.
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

/** A link to the portal can bring a member who is in the list already; the server notices within minutes. */
async function lookForNewMember(waited: number | void) {
  const { appStorage, kinfoldAlertFactory, kinfoldService } = Orvia.services
  const count = waited ?? 0
  if (!appStorage.get('auth_token')) return
  // The page of the family, when it is open, reads its lists again with the answer.
  kinfoldService.clearKinfoldPromises()
  const members = await kinfoldService.refreshKinfoldSwitchChoices().catch(() => undefined)
  if (count >= LAST) return
  if (!members || members.length === 1) return void setTimeout(lookForNewMember, PAUSE, count + PAUSE)
  kinfoldAlertFactory.checkAndShowKfDuplicateAlertModal()
}
