import { translate } from '@/core/texts/texts'

export const recipientMessages = (most: number) => [
  { type: 'required', text: translate('This field is required') },
  { type: 'maxlength', text: `${translate('The text entered exceeds the maximum length of')} ${most}` },
  { type: 'email', text: translate('Enter a valid email address.') },
]
