import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'

/** Congratulates members who open the link to a care need that they have completed. */
export function careNeedCompleteCtrl(services: Services, { params }: ScreenInputs) {
  const { dynamicSettingsService, journeysService, modalService } = services
  const vm = reactive({
    careNeed: loading(async () => {
      const [detail, settings] = await Promise.all([
        journeysService.getCareNeedDetail(Number(params.careNeedId)),
        dynamicSettingsService.memberDynamicSettings().catch(() => undefined),
      ])
      return { ...detail, hasPoints: !settings || !!settings.member_permissions?.points_permission }
    }),
  })

  watch(() => vm.careNeed.data, (detail) => {
    if (!detail) return
    const { hasPoints, points, title: name } = detail
    modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.careNeedConfirmationModal, size: 450, windowClass: 'modal-center-vertical', backdrop: 'static',
      resolve: { name, points, hasPoints },
    }).result.catch(() => {}).then(() => {
      // If the dialog has closed because another page opens, let that one open.
      if (!router.globals.transition) void leaveFor('clinical_summary', {}, { replace: true })
    })
  })
  return vm
}
export type careNeedCompleteCtrl = ReturnType<typeof careNeedCompleteCtrl>
