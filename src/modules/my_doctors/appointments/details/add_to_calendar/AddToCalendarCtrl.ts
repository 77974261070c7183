import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { isSafeAddress } from '@/core/native/isSafeAddress'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ExternalCalendarService } from '@/core/settings/records'
import type { Markup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { AppointmentRecord } from '../../appointmentRecords'
import { failureOf } from '../../changeAppointment'
import { isUrgentCare, isVaccination } from '../../shownAppointment'
import { calendarFile } from './calendarFile'

const { formats: { filterDateTime } } = OV_CONSTANTS

function titleOf(appointment: AppointmentRecord) {
  const { physician, practice_location: place } = appointment
  if (isUrgentCare(appointment)) return translate('Urgent Care with [[facilityName]]', { facilityName: place?.name })
  if (isVaccination(appointment)) {
    return translate('COVID-19 Vaccine Dose 1 Appointment at [[practice_name]]', { practice_name: place?.practice_name })
  }
  return translate('Appointment with [[physician_name]]', { physician_name: physician?.user?.full_name })
}

/** Puts an appointment into another calendar, for one hour. */
export function AddToCalendarCtrl(
  { browserSupportService, calendarService, deviceService }: Services,
  { appointmentInfo, modalInstance }: { appointmentInfo: AppointmentRecord, modalInstance: ModalInstance<void> },
) {
  const start = moment.utc(appointmentInfo.slot)
  const event = { title: titleOf(appointmentInfo), start: start.toDate(), end: start.clone().add(1, 'hour').toDate() }

  const vm = reactive({
    isPhone: deviceService.isMobileApp,
    offersFile: !deviceService.isMobileApp && browserSupportService.isMac(),
    services: Orvia.rootScope.allowedExternalCalendarServices ?? [],
    apiError: undefined as Markup | undefined,
    async addToDevice() {
      const { calendar } = await deviceService.ready
      // What becomes of the phone's form stays unknown.
      calendar.createEventInteractively({ ...event, location: '', notes: '' }).catch(() => {})
    },
    add: (service: ExternalCalendarService) => service.open_external_url ? openOutside(service) : download(),
    download, cancel: () => modalInstance.dismiss(),
  })

  async function openOutside({ id }: ExternalCalendarService) {
    vm.apiError = undefined
    // Browsers only let a press open a window, so it is there before its address.
    const page = deviceService.isMobileApp ? undefined : window.open('', '_blank')
    try {
      const { url } = await calendarService.getExternalCalendarUrl({
        start: start.format(filterDateTime), title: event.title, description: '', service: String(id),
      })
      if (!isSafeAddress(url)) throw new Error('The calendar has no safe address.')
      if (page) {
        page.opener = null
        page.location.replace(url)
      } else window.open(url, '_blank')
    } catch (error) {
      page?.close()
      vm.apiError = failureOf(error, 'An error occurred while adding calendar event. Please contact us at [[email]].')
    }
  }

  function download() {
    const address = URL.createObjectURL(new Blob([calendarFile(event)], { type: 'text/calendar' }))
    Object.assign(document.createElement('a'), { href: address, download: `${event.title}.ics` }).click()
    setTimeout(() => URL.revokeObjectURL(address))
  }
  return vm
}
export type AddToCalendarCtrl = ReturnType<typeof AddToCalendarCtrl>
