/*
 * Assembles the emergency dialog from a list of ways to get help and buttons for them. The edition
 * is checked on each call: Velmont shows three ways and two buttons, the others two ways and the
 * 911 button alone.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { openAddress } from '@/core/native/openAddress'
import { translate } from '@/core/texts/texts'
import { genericInfoModal } from '../general/genericInfoModal'

/** Velmont only. */
const VISIT = 'Conduct a virtual urgent care visit via Velmont eVisit ($59 without insurance)'
/**
 * The filter below recognizes the eVisit entry by comparing it with `VISIT`, so the entry has to
 * stay that constant. It also has to run before the translation, since a translated text would no
 * longer match.
 */
const WAYS = [
  'Dial 911 or visit your closest emergency room if you believe you may be experiencing a medical emergency',
  VISIT,
  'Contact your primary care provider immediately',
]

/** Opens when a member's answers sound like an emergency. */
export function openEmergentConditionModal({ closeCallback }: { closeCallback?: () => void } = {}): void {
  const startVisit = () => { openAddress(OV_CONSTANTS.APIUrls.externalEndPoints.velmontAmwell, '_system', true) }
  genericInfoModal({
    heading: translate('Please seek immediate help'),
    headingClasses: 'mx-0',
    image: OV_CONSTANTS.images.smallAlertIcon,
    removeImgBg: true,
    paragraphTextAlign: 'left',
    paragraphs: [translate('Please use one of the following options to seek immediate assistance:')],
    list: {
      classes: 'apt-list m-0 text-left',
      content: WAYS.filter((way) => way !== VISIT || isVelmont()).map((way) => ({ classes: 'apt-text--regular-sm mb-0', text: translate(way) })),
    },
    buttons: [
      {
        id: 'call-911', class: 'orvia-btns__primary', text: translate('Call 911'), mixPanelEvent: 'Clicked Call 911',
        shouldNotCloseModal: true, onClick: () => { location.href = `tel:${OV_CONSTANTS.EMERGENCY_HELP_NUM}` },
      },
      ...isVelmont() ? [{
        id: 'evisit', class: 'orvia-btns__secondary', text: translate('Start a Velmont eVisit'),
        mixPanelEvent: 'Clicked Start a Velmont eVisit', onClick: startVisit,
      }] : [],
    ],
    // The wrapper lets callers leave the callback out, and passes it no arguments from the dialog.
    closeCallback: () => closeCallback?.(),
  })
}
