/*
 * Loads the state of both doses and decides what a choice of one opens: its appointment, the
 * search for a doctor or a dialog. `status` has to load first, because `checkStatusAndProceed`
 * reads the booked doses from it. For a second dose that isn't booked, it asks the client's
 * settings anew and lets `nextOfSecondDose` pick between booking, refusing and waiting. Members
 * for whom the flow is switched off, or whom the platform forbids the status, are led to the
 * dashboard instead.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { whenSent } from '@/core/sending/sending'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { whileHere } from '@/core/whileHere'
import { updatePhoneNumberFormat } from '@/shared/commonUtils/text/updatePhoneNumberFormat'
import type { AppointmentRecord, VaccineStatus } from '@/shared/records/appointmentRecords'
import { nextOfSecondDose } from './nextOfSecondDose'

const { APP_ROUTES: { APPOINTMENTS }, GENERAL_VELMONT_PHONE, images, settings: { FORBIDDEN_CODE }, templateUrls } = OV_CONSTANTS
const CHILDREN = 'Under 15 Modal'

/** Where Velmont's members begin to book COVID-19 vaccinations. */
export function VaccineDosesCtrl({
  appointmentsService, commonUtils, covidVaccineUtils, dynamicSettingsService, mixPanelService, modalService,
}: Services) {
  // `extras` tells the way back from the opened page, such as the tab of the appointments to
  // return to.
  const goTo = (state: string, params = {}, extras = {}) =>
    openPage(state, params, { wayBack: extras })
  commonUtils.updateMixpanelText('COVID-19 Vaccines', 'COVID-19 Vaccines')
  const newest = latest()
  const here = whileHere()

  const vm = reactive({
    mayBook: mayChange('scheduling'),
    // Stays loading until `leadOn` has opened the dashboard, so that no doses show before that.
    status: loading(async (): Promise<VaccineStatus> => {
      // If the settings can't be read, the flow counts as switched on, so a failure here doesn't
      // keep members from their doses.
      const { vaccine_flow_disabled } = await here(dynamicSettingsService.memberDynamicSettings()).catch(() => ({ vaccine_flow_disabled: false }))
      if (vaccine_flow_disabled) {
        await leadOn('dashboard')
        return {}
      }
      return here(appointmentsService.getVaccineStatus()).catch(async (error: ApiError) => {
        // Only a forbidden status leads to the dashboard. Other errors are thrown on, so that
        // `loading` sees the failure instead of a status without doses.
        if (error.status !== FORBIDDEN_CODE) throw error
        await leadOn('dashboard')
        return {}
      })
    }),
    /** True while the app checks whether second doses can be booked. */
    isAsking: false,
    checkStatusAndProceed, tellParents,
  })

  // Load again once a booking that still runs is done. Otherwise its dose would still be offered.
  whenSent(() => vm.status.load())

  // Past appointments belong to tab 1, the others to tab 0.
  const openAppointment = ({ id: appointmentId, is_past }: AppointmentRecord) =>
    goTo(APPOINTMENTS.DETAIL, { appointmentId }, { selectedTab: is_past ? 1 : 0 })

  async function checkStatusAndProceed(dose: 'dose-1' | 'dose-2') {
    mixPanelService.trackEvent(`Clicked Dose ${dose.slice(-1)} - Schedule a Vaccination`)
    // Without a loaded status both doses count as not booked.
    const { dose_one, dose_two } = vm.status.data ?? {}
    if (dose === 'dose-1') return dose_one ? openAppointment(dose_one) : goTo('find_a_doctor', { isCovidVaccineFlow: true })

    // A booked second dose stays booked, even if no more are offered now.
    if (dose_two) return openAppointment(dose_two)
    // The check requests the settings anew, which takes a moment, so the page can show that it is
    // waiting.
    vm.isAsking = true
    // A failed check counts as not offered. The lines below then find out whether the client
    // switched the step off or the settings couldn't be loaded.
    const isOffered = await newest(covidVaccineUtils.isCovidVaccineEnabled('dose_2_booking_workflow').catch(() => false))
    vm.isAsking = false
    // The features only have a `status` if loading them failed. Then say so, and don't promise a reminder.
    if (!isOffered && dynamicSettingsService.clientFeaturesData?.status !== undefined) return commonUtils.openIDXoverCapacityModal()
    // When second doses are switched off, the answer is 'wait' even if the first dose was given.
    const next = isOffered ? nextOfSecondDose(dose_one) : 'wait'
    // 'book' requires a first dose with the status of an arrival, so `dose_one` exists in this
    // branch.
    if (next === 'book') {
      modalService.open({
        templateUrl: templateUrls.bookDose2QuestionModal, controller: 'BookDose2QuestionModalCtrl',
        resolve: { doseOne: dose_one! },
      })
    } else if (next === 'refuse') tellCanceled()
    else {
      // Reached both when the first dose is still to be given and when second doses aren't offered
      // at present.
      modalService.open({
        templateUrl: templateUrls.callToBookVaccineModal, resolve: {
          heading: translate('We’ll notify you.'),
          text: translate('You will be automatically reminded to book your second vaccine at the time of your first vaccine appointment.'),
        },
      })
    }
  }

  function tellCanceled() {
    commonUtils.genericInfoModal({
      image: images.calendar_img, heading: translate('We\'re sorry.'), crossMixpanelEvent: 'We\'re Sorry - Clicked x',
      paragraphs: [translate('Due to limited supply, we are only offering a second vaccine to patients that received their first dose from [[company]]. Since you canceled your appointment, you are not eligible to book your second vaccination at this time. Please visit your local government website to find alternative vaccine options.')],
      buttons: [{
        id: 'acceptAction', text: translate('Got it'), mixPanelEvent: 'We\'re Sorry - Clicked Got it', onClick: () => goTo('dashboard'),
      }],
    })
  }

  async function tellParents() {
    mixPanelService.trackEvent(`Opened ${CHILDREN}`)
    // The numbers come from the client's features. A missing or empty one is replaced below by the
    // general number, so neither line stays without a phone.
    const { contact_information: phones } = await dynamicSettingsService.clientFeatures()
    // The link dials the number as it was delivered, while the text shows it formatted. Both are
    // placeholders, so a translation can put them where its sentence needs them.
    const callLine = (text: string, phone: string) => translateMarkup(text, {
      aTag: markup`<a href="tel:${phone}">`, phoneNumber: updatePhoneNumberFormat(phone),
    })
    commonUtils.genericInfoModal({
      heading: translate('Booking for ages 12-15'), paragraphTextAlign: 'left', crossMixpanelEvent: `${CHILDREN} - Clicked on X`,
      paragraphs: [
        translate('Attention parents/guardians of children ages 12 to 15:'),
        translate('Thank you for your interest in receiving a COVID-19 vaccine from [[company]]. To facilitate your child’s registration process, we invite you to use our phone scheduling system.'),
        callLine('Residents of Maryland, please call: [[aTag]][[phoneNumber]][[aTagEnd]]', phones?.phone_md || GENERAL_VELMONT_PHONE),
        callLine('Residents of the District of Columbia, please call: [[aTag]][[phoneNumber]][[aTagEnd]]', phones?.phone_dc || GENERAL_VELMONT_PHONE),
        translate('Thank you!'),
      ],
      buttons: [{ id: 'cancel-action', class: 'orvia-btns__primary', text: translate('Done'), mixPanelEvent: `Closed ${CHILDREN}` }],
    })
  }
  return vm
}
export type VaccineDosesCtrl = ReturnType<typeof VaccineDosesCtrl>
