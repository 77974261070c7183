/*
 * Maps names to functions that open insurance dialogs with sample values. The three questions
 * about replacing a plan share one builder and differ just in their heading; the other entries
 * call commonUtils or openSample directly.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { openSample } from '../openSample'

const { commonUtils } = Orvia.services
/**
 * Label and value are the same text: 'State ID' becomes a choice with 'State ID' as both.
 */
const cardTypes = ['Medical Insurance', 'Dental Insurance', 'State ID'].map((label) => ({ label, value: label }))

/**
 * Takes the heading in English and translates it here, so entries pass the source text. The plan
 * name fills [[plan]], which gives "Do you want to replace Corwen Gold?" in English.
 */
const replacePlan = (heading: string) => commonUtils.genericInfoModal({
  heading: translate(heading), image: OV_CONSTANTS.images.alerts,
  paragraphs: [translate('Do you want to replace [[plan]]?', { plan: 'Corwen Gold' })],
  buttons: [
    { text: translate('Replace') }, { text: translate('Back'), class: 'orvia-btns__secondary' },
  ],
})

export default {
  'Card type': () => openSample('cardTypeModal', { cardTypes: loading(async () => cardTypes), mixPanelParentEvent: '' }, {
    size: 'SIZE_414',
  }),
  'Code of the insurer': () => commonUtils.openInsurance2FAModal(true),
  'TBD Modal: active plan': () => replacePlan('Active Plan Already Listed'),
  'TBD Modal: primary plan': () => replacePlan('Active Primary Plan Listed'),
  'TBD Modal: secondary plan': () => replacePlan('Active Secondary Plan Listed'),
  'Share your Medical Insurance Card Modal': () => openSample('shareYourMedicalInsuranceCardModal', {}, {
    size: 'SIZE_414',
  }),
}
