/*
 * Maps names to functions that open the vaccination dialogs with sample values. The question about
 * anaphylaxis is the fullest example of genericInfoModal here, with a link inside a paragraph,
 * event names and two buttons. The other dialogs, apart from the call notice, open their templates
 * through openSample.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { openAddress } from '@/core/native/openAddress'
import { Orvia } from '@/core/orvia'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { openSample } from '../openSample'

const { commonUtils } = Orvia.services
const { images } = OV_CONSTANTS
/**
 * Used translated as the heading and untranslated as the start of the event names. The events
 * therefore read the same in every language, for example "Do you have a history of anaphylaxis? -
 * Clicked Yes".
 */
const anaphylaxis = 'Do you have a history of anaphylaxis?'

export default {
  'Give us a call': () => commonUtils.openGiveUsACallModal(),
  'Anaphylaxis History': () => commonUtils.genericInfoModal({
    heading: translate(anaphylaxis), image: images.smallAlertIcon, removeImgBg: true,
    paragraphs: [translateMarkup('[[link]]Click here for more information.[[end]]', {
      link: markup`<a href="" data-action="leaflet">`, end: markup`</a>`,
    })],
    // The link in the paragraph has an empty address, so the document to open is named here. The
    // link's opening and closing tags are filled in through placeholders, which keeps HTML out of
    // the text that gets translated.
    onLink: () => { openAddress(images.sample_pdf) },
    crossMixpanelEvent: `${anaphylaxis} - Clicked on X`,
    buttons: [
      { text: translate('Yes'), mixPanelEvent: `${anaphylaxis} - Clicked Yes` },
      { text: translate('No'), class: 'orvia-btns__secondary', mixPanelEvent: `${anaphylaxis} - Clicked No` },
    ],
  }),
  'Schedule Vaccination Welcome Modal': () => openSample('scheduleVaccinationWelcomeModal', {
    heading: translate('Welcome'),
    text: translate('Find, schedule, and manage appointments for COVID-19 vaccines and tests.'),
    services: [{
      heading: translate('COVID-19 Vaccination'), text: translate('Schedule and manage appointments.'),
      button: translate('Schedule a vaccination'),
    }],
  }, { size: 'SIZE_414' }),
  'Vaccination Information modal': () => openSample('vaccinationConfirmationModal', {
    place: 'Northgate Hospital', time: '12/28/2026, 9:30 a.m.',
  }, { size: 'SIZE_414' }),
  'Vaccine Unavailability Modal': () => openSample('vaccineUnavailableModal', {}, { size: 'SIZE_414' }),
  'Book a vaccination': () => openSample('vaccineScheduleModal', {
    extraData: { physicianId: 21, practiceLocation: { id: 49, name: 'Railroad Park Vaccination Center' } },
  }, { controller: 'covidVaccineScheduleModalCtrl', size: 'SIZE_512', backdrop: 'static', keyboard: false }),
  'Dose Information': () => openSample('doseInformationModal', {}, { controller: 'DoseInformationModalCtrl' }),
}
