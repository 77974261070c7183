import { computed, reactive, watch } from 'vue'
import type { MomentInput } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { router } from '@/core/router'
import { toDay } from '@/core/texts/days'
import { translate } from '@/core/texts/texts'
import type { Choice } from '@/modules/my_health/choice'
import { useForm } from '@/shared/forms/useForm'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { FamilyMemberEntry, FamilyTreeMember } from '../../family_history/familyMembers'

const { FAMILY_HISTORY_MIXPANEL_TEXT, images, ISO_DATE_FORMAT, settings: { BAD_REQUEST } } = OV_CONSTANTS

interface Inputs {
  /** Id of the relation that is chosen to begin with; anything else chooses none. */
  relationFamily?: unknown
  familyMember?: Partial<FamilyTreeMember> | null
  updateFamilyMember?: boolean
  modalInstance: ModalInstance<void>
}

/** Adds a relative, or changes or removes one. They can be asked by e-mail to tell of their health. */
export function InviteFamilyMemberCtrl(services: Services, { familyMember, modalInstance, relationFamily, updateFamilyMember }: Inputs) {
  const { appStorage, commonUtils, familyMemberService, mixPanelService } = services
  const known = familyMember ?? {}
  const ownEmail = appStorage.get<UserInfo>('user_info')?.email
  const track = (type: string) => mixPanelService.trackEvent(FAMILY_HISTORY_MIXPANEL_TEXT, { type })
  const day = (date: MomentInput) => toDay(date)?.format(ISO_DATE_FORMAT)

  const vm = reactive({
    isUpdating: !!updateFamilyMember,
    check: useForm(),
    relations: loading(() => familyMemberService.getRelationChoices().then(({ choices }) => choices)),
    form: {
      firstName: known.first_name ?? '', lastName: known.last_name ?? '', relation: undefined as Choice | undefined,
      birth: toDay(known.date_of_birth) as MomentInput, death: toDay(known.date_of_death) as MomentInput, email: known.email ?? '',
    },
    isOwnEmail: computed((): boolean => !!vm.form.email && vm.form.email === ownEmail),
    diedBeforeBirth: false, lacksEmail: false,
    isSaving: false,
    apiError: undefined as string | undefined,
    save, removeMember,
    openQuestionnaire: () => leaveForQuestionnaire(known.id!),
    close: () => modalInstance.dismiss({ apiSuccess: false }),
  })

  function leaveForQuestionnaire(fmid: number) {
    modalInstance.close()
    void commonUtils.goToState('internal_family_member_survey', { fmid }, 'family_history')
  }
  const reload = () => void router.stateService.reload()

  async function save(isInvited = false) {
    const { birth, death, email, firstName, lastName, relation } = vm.form
    vm.check.submitted = true
    vm.diedBeforeBirth = !!toDay(death)?.isBefore(toDay(birth), 'day')
    vm.lacksEmail = isInvited && !email
    if (!vm.check.valid || vm.isOwnEmail || vm.diedBeforeBirth || vm.lacksEmail || vm.isSaving) return
    const entry: FamilyMemberEntry = {
      first_name: firstName, last_name: lastName, relation: relation!.id, date_of_birth: day(birth),
      ...isInvited ? { send_health_questionnaire: true, email } : { send_health_questionnaire: false, date_of_death: day(death) },
    }
    vm.isSaving = true
    vm.apiError = undefined
    try {
      if (updateFamilyMember) await familyMemberService.updateFamilyMember(entry, known.id!)
      else {
        const { family_member_id } = await familyMemberService.inviteFamilyMember(entry)
        if (!isInvited) return leaveForQuestionnaire(family_member_id)
        track('Send Invite')
      }
    } catch (error) {
      vm.apiError = Object.values(refusalsOf(error))[0] ?? translate((error as ApiError).status === BAD_REQUEST
        ? 'Please check the data you have entered.' : 'An error has occurred that prevented your family history save.')
      return
    } finally {
      vm.isSaving = false
    }
    if (isInvited) commonUtils.showSuccessToast(translate('Nice! You’ve successfully added your family member.'))
    modalInstance.close()
    reload()
  }

  function removeMember() {
    commonUtils.genericInfoModal({
      heading: translate('Remove Family Member?'), image: images.family_member_delete,
      paragraphs: [translate('You are about remove this person from your account. This will remove any details you\'ve added about their health. Are you sure you want to proceed?')],
      buttons: [
        { text: translate('Remove Member'), class: 'orvia-btns__primary', onClick: remove },
        { text: translate('Cancel'), class: 'orvia-btns__secondary' },
      ],
    })
  }
  async function remove() {
    vm.isSaving = true
    try {
      await familyMemberService.deleteFamilyMember({ id: known.id! })
    } catch {
      vm.apiError = translate('An error occurred while deleting the Family Member')
      return
    } finally {
      vm.isSaving = false
    }
    track('Delete Member')
    vm.close()
    reload()
  }

  watch(() => vm.relations.data, (relations) => { vm.form.relation = relations?.find(({ id }) => id === relationFamily) })
  return vm
}
export type InviteFamilyMemberCtrl = ReturnType<typeof InviteFamilyMemberCtrl>
