import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'

/** Lets the member connect or disconnect devices and apps, and reads the list of sources anew. */
export async function connectSource() {
  const { dodirUPIService } = Orvia.services
  const failure = await dodirUPIService.connect('wellness').then(() => undefined, (error: unknown) => error)
  // If only the list fails to load, the device is still connected. The page requests the list again and shows its error.
  const sources = await dodirUPIService.getDodirUPISources().catch(() => undefined)
  const hasChanged = !!sources
    && (dodirUPIService.noteSourceCount(sources) || !!sources.new_added_sources?.length || !!sources.reconnected_sources?.length)
  // If the list has changed, connecting worked and only its answer was lost, so nothing has failed.
  if (failure && !hasChanged) throw failure
  return { sources, hasChanged: hasChanged || !sources }
}

/** The `sending` for `connectSource`, with its message for failures. */
export const connectingSource = () => sending(
  () => translate('An error occurred while loading data.') + translate(OV_CONSTANTS.API_ERROR_WITH_EMAIL), { mayRepeat: true })
