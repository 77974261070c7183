/*
 * Opens an information dialog that answers one of a few fixed questions, chosen by its key.
 */
import { isVelmont } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

/**
 * Functions rather than plain objects, so that the texts are translated when a dialog opens and
 * not when this module loads. A new entry is accepted as an argument below without further
 * changes.
 */
const answers = {
  privacyPriority: () => ({
    icon: 'icon-lock',
    heading: translate('Your privacy is our priority'),
    paragraphs: [
      translate('We take your privacy to heart, and we’ll ensure your health information stays safe.'),
      translate('We strictly follow federal privacy laws (HIPAA) and other guidelines to protect your data. And we will never sell your health information. Period.'),
    ],
    crossMixpanelEvent: 'Your privacy is our priority - Clicked x',
  }),
  infoOnDOB: () => ({
    icon: 'icon-question',
    heading: translate('Why do we ask about sex assigned at birth?'),
    paragraphs: [
      translate('Knowing a person’s sex assigned at birth helps us suggest recommendations for care, such as preventive health screenings or lab test ranges.'),
    ],
    crossMixpanelEvent: 'Why do we ask about sex assigned at birth? - Clicked x',
  }),
}

/**
 * The type follows the keys of `answers`, so an unknown key doesn't compile.
 */
export function openCommonInfoModal(about: keyof typeof answers) {
  const { crossMixpanelEvent, ...answer } = answers[about]()
  // The event is taken out of the answer first, since only Velmont passes its name on. The others
  // pass an empty string.
  Orvia.services.commonUtils.genericInfoModal({
    ...answer, crossMixpanelEvent: isVelmont() ? crossMixpanelEvent : '',
    buttons: [{ id: 'close-action', text: translate('Close'), class: 'orvia-btns__secondary' }],
  })
}
