import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { whenSent } from '@/core/sending/sending'
import { encodeWayBack, readWayBack } from '@/core/wayBack'
import { careNeedPage } from '../care_need/careNeedPage'
import { CLINICAL_KINDS } from '../modals/clinicalForms'

const { templateUrls } = OV_CONSTANTS

/** The older care need page, which some clients have. */
export function CareNeedsDetailCtrl(services: Services, { params }: ScreenInputs) {
  const { journeysService, loginFactory, modalService } = services
  const careNeedId = Number(params.careNeedId)
  const { doctorData: _, fromModal: __, fromTo, ...wayBack } = readWayBack()
  const page = careNeedPage()
  const careNeed = loading(() => journeysService.getCareNeedChallenges(careNeedId))
  whenSent(() => careNeed.load())

  const vm = reactive({
    page, careNeed,
    /** The kind of record in the action's address, such as "encounters" in "/health-id/clinical/encounters/add/". */
    recordType: computed(() => {
      const type = careNeed.data?.internal_action_url?.split('/')[3]
      return type && CLINICAL_KINDS[type] ? type : undefined
    }),
    isRefused: false,
    fillInDetails, dismissCareNeed, goBack,
    openLiveChat: () => loginFactory.liveChat(),
  })

  function goBack() {
    if (vm.isRefused) vm.isRefused = false
    else void leaveFor('clinical_summary')
  }

  function isAllowed() {
    vm.isRefused = !mayChange('careNeeds')
    if (vm.isRefused) scrollTo({ top: 0 })
    return !vm.isRefused
  }

  async function fillInDetails(type = vm.recordType) {
    if (!isAllowed()) return
    const isAway = await modalService.open({
      templateUrl: templateUrls.addClinicalDataModal, controller: 'AddClinicalDataModalCtrl', size: 'MEDIUM', backdrop: 'static',
      resolve: { type: type! },
    }).result.catch(() => {})
    // Clear `fromTo`, so that a reload doesn't reopen the form.
    if (fromTo && !isAway) void noteInAddress({ params: wayBack.back && encodeWayBack(wayBack) })
  }

  function dismissCareNeed() {
    if (!isAllowed()) return
    const { care_need_title, questionnaire_id } = careNeed.data!
    page.ask({ questionnaireIdentity: questionnaire_id!, careNeedId, careNeedName: care_need_title, isDismissalFlow: true })
  }

  /** Reopens the form that the member left to add a provider. */
  watch(() => !!careNeed.data, () => { if (fromTo) void fillInDetails(fromTo) }, { once: true })
  return vm
}
export type CareNeedsDetailCtrl = ReturnType<typeof CareNeedsDetailCtrl>
