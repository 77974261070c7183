import { translate } from '@/core/texts/texts'

/** Whose account it is for the person who signed in, such as "Your mother". */
export const memberRelation = (relationship?: string | null): string => !relationship || relationship === 'self'
  ? translate('Your Account') : `${translate('Your')} ${translate(relationship.toLowerCase())}`
