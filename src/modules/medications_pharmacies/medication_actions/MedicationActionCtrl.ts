import { computed, reactive, ref } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { whenSent } from '@/core/sending/sending'
import { readWayBack } from '@/core/wayBack'
import { whenBackInFront } from '@/core/whenBackInFront'
import type { PendingRefill } from '../medicineRecords'

const { BILLING_AND_INSURANCE_MIXPANEL_TEXT, IFRAMEKEYS, MYCHART_DATATILE_STATE } = OV_CONSTANTS

/** Medicines that run out. */
export function MedicationActionCtrl(
  { dynamicSettingsService, medicationActionService, medicPharmaciesService, mixPanelService }: Services,
) {
  const { rootScope } = Orvia
  const clientName = ref<string>()
  const vm = reactive({
    refills: loading(() => medicPharmaciesService.getPendingRefills()),
    hasWayBack: !!readWayBack().back,
    mayChange: mayChange('medication'),
    /** The client's name, if its patient portal takes refills. Computed, as the profile that says so may load late. */
    portal: computed(() => rootScope.showMyChartTiles && rootScope.mychartAllowedDataTiles?.medrefill ? clientName.value : undefined),
    refill, openPortal,
  })

  function refill({ id, pharmaceutical }: PendingRefill) {
    medicationActionService.refillPrescription(id, pharmaceutical.name).result.then(() => vm.refills.load(), () => {})
  }
  function openPortal() {
    mixPanelService.trackEvent(`${BILLING_AND_INSURANCE_MIXPANEL_TEXT} - Alerts - Clicked Click Here`)
    void openPage(MYCHART_DATATILE_STATE, { iframeKey: IFRAMEKEYS.medRefill, tileState: 'medrefill' })
  }

  whenSent(() => vm.refills.load())
  whenBackInFront(async () => ({ before: vm.refills.data, data: await medicPharmaciesService.getPendingRefills() }), ({ before, data }) => {
    if (vm.refills.data === before && !vm.refills.isLoading) Object.assign(vm.refills, { data, error: undefined })
  })
  dynamicSettingsService.memberDynamicSettings().then(({ client_info }) => { clientName.value = client_info?.display_name }, () => {})
  return vm
}
export type MedicationActionCtrl = ReturnType<typeof MedicationActionCtrl>
