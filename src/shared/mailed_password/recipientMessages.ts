import { translate } from '@/core/texts/texts'

/** What is wrong with the name or the address of somebody who gets a document by mail. */
export const recipientMessages = (most: number) => [
  { type: 'required', text: translate('This field is required') },
  { type: 'maxlength', text: `${translate('The text entered exceeds the maximum length of')} ${most}` },
  { type: 'email', text: translate('Enter a valid email address.') },
]
