import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'
import { unlessGone } from '../../appointments/changeAppointment'
import { preVisitChoices } from '../../pre_visit_appointment_sched_form/preVisitChoices'
import type { PreVisitRegistration } from '../../pre_visit_appointment_sched_form/preVisitRecords'

interface Confirmation { appointment: AppointmentRecord, registration: PreVisitRegistration, modalInstance: ModalInstance }
const EVENT = 'Has your information changed? - '

export function PreVisitFormDataConfirmationModalCtrl(
  { appointmentsService, mixPanelService }: Services, { appointment, modalInstance, registration }: Confirmation,
) {
  const vm = reactive({
    appointment, registration, saving: sending(unlessGone(() =>
      translateMarkup('An error occurred while completing the registration process. Please contact us at [[email]].'))),
    choices: loading(async () => preVisitChoices(await appointmentsService.getMenuOptions(OV_CONSTANTS.DROPDOWN_MENU_MAPPING.FEATURE_ID))),
    confirm, edit,
  })

  function confirm() {
    mixPanelService.trackEvent(`${EVENT}Clicked Looks good`)
    return vm.saving.send(async () => {
      await appointmentsService.completeRegistration({ ...registration, appointment_id: appointment.id })
      Orvia.broadcast('appointmentRegistered', appointment.id)
    }, () => modalInstance.close(), { success: translate('Your pre-visit form is complete') })
  }
  function edit() {
    mixPanelService.trackEvent(`${EVENT}Clicked Edit Form`)
    modalInstance.dismiss()
    appointmentsService.openPreVisitForm({ appointment, isUpdate: true, mixPanelParentEvent: 'Pre-visit Form - ' })
  }
  return vm
}
export type PreVisitFormDataConfirmationModalCtrl = ReturnType<typeof PreVisitFormDataConfirmationModalCtrl>
