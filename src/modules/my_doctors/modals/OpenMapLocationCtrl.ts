import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { showOnMap } from '@/shared/commonUtils/navigation/showOnMap'
import type { ProviderAddress, ProviderPracticeLocation } from '@/shared/records/providerRecords'

const { apple_maps, google_maps } = OV_CONSTANTS.APIUrls.externalEndPoints

/** Drops repeated addresses, even if their city is written differently. */
function distinct(locations: ProviderPracticeLocation[]): ProviderAddress[] {
  const byAddress = locations.map(({ address = {} }): [string, ProviderAddress] => {
    const { address_line_1, address_line_2, state, zipcode } = address
    return [[address_line_1, address_line_2, state, zipcode].join(' ').toLowerCase(), address]
  })
  return [...new Map(byAddress).values()]
}

export function OpenMapLocationCtrl(
  _: Services, { locations, modalInstance }: { locations: ProviderPracticeLocation[], modalInstance: ModalInstance },
) {
  const isApple = /iphone|ipad/i.test(navigator.userAgent)
  return {
    places: distinct(locations),
    open: (place: ProviderAddress) => showOnMap(place, isApple ? apple_maps : google_maps),
    close: () => modalInstance.close(),
  }
}
export type OpenMapLocationCtrl = ReturnType<typeof OpenMapLocationCtrl>
