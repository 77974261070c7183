import { translate } from '@/core/texts/texts'

/** How an account belongs to the person who signed in, such as "Your mother". */
export const memberRelation = (relationship: string): string =>
  relationship === 'self' ? translate('Your Account') : `${translate('Your')} ${translate(relationship.toLowerCase())}`
