import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { latestTarget } from '@/core/guard/wantedPage'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { translate } from '@/core/texts/texts'
import type { CanceledButton, CancelModalContent } from '@/shared/records/appointmentRecords'
import type { AboutAppointment } from '../../appointments/changeAppointment'

interface Canceled {
  options: AboutAppointment
  reasonId: number
  mixPanelParentEvent: string
  modalInstance: ModalInstance
}

const { APP_ROUTES: { APPOINTMENTS: STATES }, appointmentTypes, mainMenuKeys, TELADOC_SLUG_NAME_MAP } = OV_CONSTANTS

/** Confirms a cancellation, with text and buttons from the platform. */
export function AppointmentCanceledModalCtrl(
  { appointmentsService, commonUtils, mixPanelService, virtualHealthService }: Services,
  { options, reasonId, mixPanelParentEvent, modalInstance }: Canceled,
) {
  const { appointmentId, isVaccineAppointment, physicianId, providerNPI, providerSpeciality } = options
  const placeholders: Record<string, string> = {
    '{provider_full_name}': options.providerName ?? '', '{provider_last_name}': options.providerLastName ?? '',
    '{appt_date_time}': `${options.appointmentDate} ${options.slotTime} ${options.timezoneAbbr}`,
    '{specialty}': (isVaccineAppointment && options.appointmentType) || 'Primary Care',
    '{patient_full_name}': options.patientName ?? '',
  }
  const filled = <Part extends { content?: string }>(part?: Part) => part && {
    ...part, content: part.content?.replace(/\{\w+\}/g, (name) => placeholders[name] ?? name),
  }

  const vm = reactive({
    content: loading(async (): Promise<CancelModalContent> => {
      const { details, icon } = await appointmentsService.getCancelModalContent(reasonId, {
        is_self_appointment: options.appointmentType === appointmentTypes.urgentCare || !!options.isAppointmentForSelf,
      })
      const { button1, button2, button3, paragraph1, paragraph2, title } = details
      return isVaccineAppointment ? {
        details: {
          title, paragraph1: filled(paragraph1),
          paragraph2: {
            ...paragraph2, content: translate('As a reminder, we are unable to reschedule your vaccination at this time.'),
          },
          button1: { style: 'solid', action: 'no_action', content: translate('Done') },
        },
      } : {
        icon, details: {
          title, paragraph1: filled(paragraph1), paragraph2: filled(paragraph2), button1: filled(button1), button2, button3,
        },
      }
    }),
    press,
  })

  function showAppointment() {
    const isThere = router.globals.current.name === STATES.DETAIL
    void openPage(STATES.DETAIL, { appointmentId }, isThere ? { replace: true, wayBack: { back: STATES.PAST_LIST } } : {})
  }

  const actions: Record<string, () => unknown> = {
    schedule_virtual_visit: () => openPage('doctor_profile', { doctorId: physicianId, openBookAppointmentModal: true }),
    async schedule_evisit() {
      const from = latestTarget
      const programs = await virtualHealthService.getVirtualHealthPrograms().catch(() => [])
      // Stay if the member has opened another page meanwhile.
      if (latestTarget !== from) return
      const program = programs.find(({ name }) => name === TELADOC_SLUG_NAME_MAP.velmont_health_on_demand_visits)
      // Without this program, the list shows the others, or that it can't be loaded.
      await (program ? openPage('virtual_health_program', { id: program.id }) : openPage('virtual_health'))
    },
    redirect_find_care: () => commonUtils.goToSpecialCare(mainMenuKeys.primaryCare),
    redirect_urgent_care: () => commonUtils.goToSpecialCare(mainMenuKeys.urgentCare),
    appt_list: () => openPage(STATES.UPCOMING_LIST),
  }

  function press({ action = '', content }: CanceledButton) {
    mixPanelService.trackEvent(
      `${isVelmont() ? '' : mixPanelParentEvent}Appointment Canceled - Clicked ${content}`,
      action === 'schedule_virtual_visit' ? { provider_npi: providerNPI, provider_speciality: providerSpeciality } : undefined)
    modalInstance.dismiss()
    void actions[action]?.()
  }

  showAppointment()
  return vm
}
export type AppointmentCanceledModalCtrl = ReturnType<typeof AppointmentCanceledModalCtrl>
