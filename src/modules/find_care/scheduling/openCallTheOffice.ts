import { Orvia } from '@/core/orvia'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'

/** Asks members to call the practice, for instance when several patients match. */
export const openCallTheOffice = (
  phone: string | undefined, text: Markup, image?: string | null, call = { id: 'call-to-schedule', text: translate('Call to Schedule') },
) => Orvia.services.commonUtils.genericInfoModal({
  image: image ?? undefined, icon: 'icon-communication-phone',
  heading: translate('Please call the office to book your appointment.'), paragraphs: [text],
  buttons: [
    ...phone ? [{
      ...call, class: 'orvia-btns__primary', shouldNotCloseModal: true, onClick: () => { location.href = `tel:${phone}` },
    }] : [],
    { id: 'cancel', class: 'orvia-btns__secondary', text: translate('Cancel') },
  ],
})
