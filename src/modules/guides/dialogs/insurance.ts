import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { openSample } from '../openSample'

const { commonUtils } = Orvia.services

const replacePlan = (heading: string) => commonUtils.genericInfoModal({
  heading: translate(heading), image: OV_CONSTANTS.images.smallAlertIcon,
  paragraphs: [translate('Do you want to replace [[plan]]?', { plan: 'Corwen Gold' })],
  buttons: [
    { text: translate('Replace') }, { text: translate('Back'), class: 'orvia-btns__secondary' },
  ],
})

export default {
  'Code of the insurer': () => commonUtils.openInsurance2FAModal(true, true),
  'Active Plan Already Listed': () => replacePlan('Active Plan Already Listed'),
  'Active Primary Plan Listed': () => replacePlan('Active Primary Plan Listed'),
  'Active Secondary Plan Listed': () => replacePlan('Active Secondary Plan Listed'),
  'Share your Medical Insurance Card Modal': () => openSample('shareYourMedicalInsuranceCardModal', {}, {
    size: 'SIZE_414',
  }),
}
