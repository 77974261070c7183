/*
 * Opens the general-purpose dialogs: confirmations, information, explainers and a few single ones.
 * Small builders make the parts that several entries share, and the entries combine them with
 * images, buttons or options. The builders are functions, so every opening translates its texts
 * anew and gets objects of its own.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { translate } from '@/core/texts/texts'
import moment from '@/core/texts/moment'
import { askMailedPassword } from '@/shared/mailed_password/askMailedPassword'
import { openSample } from '../openSample'

const { commonUtils } = Orvia.services
const { images } = OV_CONSTANTS
/**
 * Stands in for a successful action: the Confirm button calls it, and so does the mailed password
 * dialog through `access`.
 */
const thumbsUp = () =>
  commonUtils.thumbsUpModal(translate('Great job!'), translate('Your changes are saved.'), translate('Done'))
/**
 * Passed as it is for the plain dialog, or spread so that an entry can add an image and buttons.
 */
const content = () => ({
  heading: translate('Heading'),
  paragraphs: [translate('Say first what happened.'), translate('Then say what members can do now.')],
})
/**
 * Only the first button has an `onClick`, which opens the thumbs-up dialog; the second differs by
 * its class.
 */
const buttons = () => [
  { id: 'view-suggested-providers', text: translate('Confirm'), onClick: thumbsUp },
  { id: 'edit-info', text: translate('Cancel'), class: 'orvia-btns__secondary' },
]
/**
 * Serves two explainers. One takes the points as its `sectionsList`; the other adds `type:
 * 'detailCard'` to each, because its body mixes them with plain text items.
 */
const points = () => [
  { image: images.medicinesSearch, title: translate('Add a medicine'), text: translate('What you take, and when.') },
  { image: images.medicinesReminder, title: translate('Reminders'), text: translate('Send me a reminder') },
]
/**
 * `body` is `unknown` because its shape depends on the template: an object with `paragraphs`, one
 * with `text` and `sectionsList`, or an array of typed items. The close button dismisses the top
 * dialog itself, and finds `modalService` only when clicked.
 */
const introduction = (body: unknown) => ({
  heading: { text: translate('Medicines'), mixpanelText: 'Medicines', image: images.medicinesMain },
  closeButton: { text: translate('Got it'), mixpanelText: 'Got it', onClick: () => Orvia.services.modalService.dismissTop() },
  body,
})

/**
 * Keys are the names shown in the gallery and also the keys for quoting the source. The date
 * picker's `maxDate` is made on opening, so it is the current moment even if the page has been
 * open for long. 'Generic Info Modal With Link' differs from its neighbours in that its button
 * leaves the gallery for the dashboard.
 */
export default {
  'Generic - Thumbs Up': () => commonUtils.thumbsUpModal(
    translate('Great job!'), translate('Your changes are saved.'), translate('Done'), undefined, translate('Medicines')),
  'Generic - Confirmation Modal': () => commonUtils.confirmationModal(
    translate('Do you want to remove this allergy?'), translate('Yes'), translate('Cancel')),
  'Generic - Alert Modal': () => commonUtils.alertModal(translate('Your changes are saved.'), translate('Ok, Thanks')),
  'Generic Info Modal': () => commonUtils.genericInfoModal({ ...content(), image: images.mail, buttons: buttons() }),
  'Generic Info Modal Without Image and Buttons': () => commonUtils.genericInfoModal(content()),
  'Generic Info Modal Without Cross and Image Background': () => commonUtils.genericInfoModal({
    ...content(), image: images.alerts, removeImgBg: true, hideClose: true, buttons: buttons(),
  }),
  'Generic Info Modal With Link': () => commonUtils.genericInfoModal({
    heading: translate('Heading'), paragraphs: [translate('Say first what happened.')], image: images.mail,
    buttons: [{ text: translate('Got it'), onClick: () => router.stateService.go('dashboard') }],
  }),
  'Simple text': () => commonUtils.openSimpleTextModal(
    translate('Heading'), translate('Say first what happened.'), translate('Got it')),
  'Simple text from the bottom': () => commonUtils.openSimpleAnimateBottomTextModal(
    translate('Heading'), [translate('Say first what happened.')], translate('Got it')),
  'Explainer': () => openSample('simpleExplainerModal', { content: introduction({
    paragraphs: [translate('Say first what happened.'), translate('Then say what members can do now.')],
  }) }),
  'Explainer with a list': () => openSample('listViewExplainerModal', { content: introduction({
    text: translate('What you take, and when.'), sectionsList: points(),
  }) }),
  'Simple list modal': () => openSample('simpleListExplainerModal', {}, {
    controller: 'DoctorsProfileExplainerModalCtrl', size: 'SIZE_414', backdrop: 'static',
  }),
  'Explainer with texts and points': () => openSample('iconPointsListExplainerModal', { content: introduction([
    { type: 'text', text: translate('What you take, and when.') }, ...points().map((point) => ({ type: 'detailCard', ...point })),
  ]) }),
  'Password from an e-mail': () => askMailedPassword({
    fullName: 'Ada Fenwick', documentTitle: translate('Hospital discharge letter'), access: async () => thumbsUp(),
  }),
  'Unsaved changes': () => commonUtils.openNavigationModal(),
  'Date picker': () => commonUtils.getDatePickerModal({ datePickerOptions: { maxDate: moment() } }),
  'Why Phone Number Modal': () => commonUtils.openWhyPhoneNumberModal(),
  'Decision Making Article': () => commonUtils.goToDecisionMakingArticle(),
  'Multi Modal': () => openSample('multiModal'),
}
