import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { openAddress } from '@/core/native/openAddress'
import type { Services } from '@/core/orvia'
import type { MemberSettings } from '@/core/settings/records'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { vaccinationBooking } from '../vaccinationBooking'
import type { SearchForm } from './searchForm'

const { images, numericConstants: { SESSION_COOKIE_AGE } } = OV_CONSTANTS
const ANSWER = 'anaphylaxisHistory'
const QUESTION = 'Do you have a history of anaphylaxis?'

/** Finds vaccination locations in the member's state. Members with severe allergies only get hospitals. */
export function vaccinationSearch(services: Services, search: (changes: SearchForm) => void) {
  const { appStorage, commonUtils, deviceService, mixPanelService } = services

  /** The form to search with. Missing while members can't book vaccinations. */
  function begin({ vaccine_booking_disabled, vaccine_flow_disabled }: MemberSettings, state?: string): SearchForm | undefined {
    if (vaccine_flow_disabled) return void leadOn('dashboard')
    if (vaccine_booking_disabled) return void tellFullyBooked()
    const answer = appStorage.get<string>(ANSWER)
    if (!answer) askForHistory('static')
    return { covid_vaccine_location: true, state_code: state || undefined, hospital_location_only: answer === 'yes' || undefined }
  }

  function tellFullyBooked() {
    commonUtils.genericInfoModal({
      image: images.smallAlertIcon, removeImgBg: true, heading: translate('Sorry, all locations in your state are fully booked'),
      paragraphs: [translate('We\'ll email you when additional appointment slots become available. Vaccine supply is limited so we appreciate your patience.')],
      buttons: [{ id: 'acceptAction', class: 'orvia-btns__primary', text: translate('Got it') }],
      finallyCallback: () => { void leadOn('dashboard') },
    })
  }

  /** The phone's browser can't read the app's files, so it opens the website's. */
  function openLeaflet() {
    const { sample_pdf: leaflet } = images
    openAddress(deviceService.isMobileApp ? commonUtils.prepareWebappSiteURL(leaflet) : leaflet, '_system')
  }

  /** Asks about severe allergies. With a `backdrop`, members must answer. Without one, they may change their earlier answer. */
  function askForHistory(backdrop?: 'static') {
    const answerWith = (value: 'yes' | 'no') => () => {
      mixPanelService.trackEvent(`${QUESTION} - Clicked ${value === 'yes' ? 'Yes' : 'No'}`)
      appStorage.set(ANSWER, value, { expires: SESSION_COOKIE_AGE, expirationUnit: 'seconds' })
      modal.close()
      if (value === 'yes' || !backdrop) search({ hospital_location_only: value === 'yes' || undefined })
    }
    const modal = openInfoModal({
      image: images.smallAlertIcon, removeImgBg: true, hideClose: !!backdrop, heading: translate(QUESTION),
      paragraphs: [translateMarkup('People with a history of anaphylaxis (severe allergic reaction) may only be vaccinated in hospitals at this time. [[aTag]]', {
        aTag: markup`<a href="" data-action="leaflet">${translate('Click here for more information.')}</a>`,
      })],
      onLink: openLeaflet,
      buttons: [
        { id: 'acceptAction', class: 'orvia-btns__primary', text: translate('Yes'), onClick: answerWith('yes') },
        { id: 'declineAction', class: 'orvia-btns__secondary', text: translate('No'), onClick: answerWith('no') },
      ],
    }, backdrop)
  }

  return { begin, question: QUESTION, askAgain: () => askForHistory(), booking: vaccinationBooking(services, 'provider_list') }
}
