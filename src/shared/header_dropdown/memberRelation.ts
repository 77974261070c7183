import { translate } from '@/core/texts/texts'

/** How an account belongs to the person who signed in, such as "Your mother". Their own may come without a relation. */
export const memberRelation = (relationship?: string | null): string => !relationship || relationship === 'self'
  ? translate('Your Account') : `${translate('Your')} ${translate(relationship.toLowerCase())}`
