import { reactive } from 'vue'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { whileHere } from '@/core/whileHere'

export function telemedicinePartnerErrorCtrl({ commonUtils, virtualHealthService }: Services, { params }: ScreenInputs) {
  const vm = reactive({
    title: commonUtils.getTranslatedTitle('telemedicine_partner_error'),
    previousStateName: params.previousStateName as string | null
      || commonUtils.getTranslatedTitle(readWayBack().back ?? '') || translate('My Providers'),
    goBack: () => { void leadBack('doctors_list') },
  })
  void whileHere()(virtualHealthService.getVirtualHealthTabName()).then((name) => {
    if (name) vm.title = Orvia.rootScope.headerTitle = name
  })
  return vm
}
export type telemedicinePartnerErrorCtrl = ReturnType<typeof telemedicinePartnerErrorCtrl>
