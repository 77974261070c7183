import { Orvia } from '@/core/orvia'
import { sameSession } from '@/core/storage/sameSession'
import type { ConnectResult } from '@/modules/my_health/connected_health/dodirUPIService'

/** Lets the member connect or disconnect devices and apps, and reads the list of sources anew. */
export async function connectSource() {
  const { dodirUPIService } = Orvia.services
  const isStillHere = sameSession()
  const result = await new Promise<ConnectResult | undefined>((resolve) => {
    dodirUPIService.setFunctionPointers(() => resolve(undefined), (_, connected) => resolve(connected))
    dodirUPIService.humanConnect('wellness')
  })
  if (result) await dodirUPIService.dodirUPIConnect(result)
  const sources = await dodirUPIService.getDodirUPISources()
  return { sources, hasChanged: isStillHere() && dodirUPIService.noteSourceCount(sources) }
}
