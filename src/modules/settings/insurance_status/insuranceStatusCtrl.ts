import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import type { MemberInsurance } from '../insurance/insurancePayorsService'
import { hasEnded } from '../insurance/planStatus'

const { settings: { NOT_FOUND }, templateUrls } = OV_CONSTANTS
/** Members can't archive this plan. */
const COMMUNITY_PLAN = 'Evergreen'

export function insuranceStatusCtrl(
  { commonUtils, insurancePayorsService, modalService }: Services, { params }: ScreenInputs,
) {
  const memberPlanId = Number(params.member_id)
  const find = () => insurancePayorsService.getInsurancePlanDetails(memberPlanId)
  const failure = (error?: unknown) => translateMarkup((error as ApiError | undefined)?.status === NOT_FOUND
    ? 'Member payor could not be found.'
    : 'An error occurred while updating member payor. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
  const isArchived = ({ archived, member_payor_archived }: MemberInsurance) => !!archived || !!member_payor_archived

  const vm = reactive({
    heading: commonUtils.getTranslatedTitle('insurance_status'),
    plan: loading(find),
    looking: sending(failure, { isQuestion: true }),
    isArchived: computed((): boolean => !!vm.plan.data && isArchived(vm.plan.data)),
    mayChange: mayChange('claims'),
    mayArchive: computed((): boolean => vm.mayChange && !!vm.plan.data && !hasEnded(vm.plan.data)
      && (vm.plan.data.payor || vm.plan.data.payor_name) !== COMMUNITY_PLAN),
    goBack: () => { void leadBack('insurance_payors') },
    failure, edit, toggleArchive,
  })

  function edit({ member_payor_id, member_plan_id }: MemberInsurance) {
    void openPage('edit_insurance_plan', { memberPayorId: member_payor_id, memberPlanId: member_plan_id })
  }

  /** The platform only toggles the archive, so load the plan first: its state may have changed elsewhere. */
  function toggleArchive() {
    return vm.looking.send(find, (plan) => {
      vm.plan.data = plan
      modalService.open({
        templateUrl: templateUrls.insuranceArchiveModal, controller: 'InsurancePayorArchiveCtrl', resolve: { insurance: { ...plan } },
      })
    })
  }
  whenSent(() => vm.plan.load())
  return vm
}
export type insuranceStatusCtrl = ReturnType<typeof insuranceStatusCtrl>
