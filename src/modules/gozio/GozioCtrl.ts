import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { leadOn } from '@/core/leadOn'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { physicians, places } from './sampleCampus'

/** Larkfield only: a preview of the campus pages with sample data. */
export function GozioCtrl({ commonUtils }: Services) {
  const screen = router.globals.current.name!
  if (THEME_CONSTANTS.APP_PORTAL !== OV_CONSTANTS.THEME_NAME.LARKFIELD) void leadOn('dashboard')
  const { body, heading } = OV_CONSTANTS[commonUtils.getCurrentLanguageCode()].GOZIO_NAVIGATION_MODAL
  const [place] = places
  return reactive({
    title: commonUtils.getTranslatedTitle(screen),
    places, physicians, place: place!,
    isFiltering: false, isOpen: false, isFavorite: false,
    navigate: () => { void commonUtils.openMapsModal(place!.latitude, place!.longitude, heading, body) },
    goBack: () => { void leadBack(screen) },
  })
}
export type GozioCtrl = ReturnType<typeof GozioCtrl>
