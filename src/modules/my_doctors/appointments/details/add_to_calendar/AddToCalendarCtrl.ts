import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { openAddressOnceKnown } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import type { ExternalCalendarService } from '@/core/settings/records'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { AppointmentRecord } from '@/shared/records/appointmentRecords'
import { isUrgentCare, isVaccination } from '../../shownAppointment'
import { calendarFile } from './calendarFile'

const { formats: { filterDateTime } } = OV_CONSTANTS

function titleOf(appointment: AppointmentRecord) {
  const { physician, practice_location: place } = appointment
  if (isUrgentCare(appointment)) return translate('Urgent Care with [[facilityName]]', { facilityName: place?.name || place?.practice_name })
  if (isVaccination(appointment)) {
    return translate(appointment.visit_reason_text?.endsWith('Dose 2')
      ? 'COVID-19 Vaccine Dose 2 Appointment at [[practice_name]]'
      : 'COVID-19 Vaccine Dose 1 Appointment at [[practice_name]]', { practice_name: place?.practice_name })
  }
  return translate('Appointment with [[physician_name]]', { physician_name: physician?.user?.full_name || place?.practice_name })
}

/** Adds the appointment as an event of one hour. */
export function AddToCalendarCtrl(
  { browserSupportService, calendarService, deviceService }: Services,
  { appointmentInfo, modalInstance }: { appointmentInfo: AppointmentRecord, modalInstance: ModalInstance },
) {
  const start = moment.utc(appointmentInfo.slot)
  const event = { title: titleOf(appointmentInfo), start: start.toDate(), end: start.clone().add(1, 'hour').toDate() }

  const vm = reactive({
    isPhone: deviceService.isMobileApp,
    /** A getter, as the member's settings may still be loading. */
    get services() { return Orvia.rootScope.allowedExternalCalendarServices ?? [] },
    /** Browsers only: offers a calendar file on Macs, and elsewhere if the client allows no calendar service. */
    get offersFile() { return !deviceService.isMobileApp && (browserSupportService.isMac() || !this.services.length) },
    opening: sending(() => translateMarkup('An error occurred while adding calendar event. Please contact us at [[email]].'), { isQuestion: true }),
    add: (service: ExternalCalendarService) => service.open_external_url ? openOutside(service) : addFile(),
    addToDevice, addFile, cancel: () => modalInstance.dismiss(),
  })

  async function addToDevice() {
    const { calendar } = await deviceService.ready
    // Ignore failures: the phone's form doesn't report whether the event was saved.
    calendar.createEventInteractively({ ...event, location: '', notes: '' }).catch(() => {})
  }

  function openOutside({ id }: ExternalCalendarService) {
    // Closing the dialog meanwhile cancels the opening.
    const isLeft = modalInstance.result.then(() => undefined, () => undefined)
    return vm.opening.send(() => openAddressOnceKnown(Promise.race([isLeft, calendarService.getExternalCalendarUrl({
      start: start.format(filterDateTime), title: event.title, description: '', service: String(id),
    }).then(({ url }) => url)])))
  }

  /** The phone's web view saves no files, so the event goes to the phone's calendar. */
  function addFile() {
    if (vm.isPhone) return addToDevice()
    // The object URL is never revoked: Safari may read it long after the click.
    const address = URL.createObjectURL(new Blob([calendarFile(event)], { type: 'text/calendar' }))
    Object.assign(document.createElement('a'), { href: address, download: `${event.title}.ics` }).click()
  }
  return vm
}
export type AddToCalendarCtrl = ReturnType<typeof AddToCalendarCtrl>
