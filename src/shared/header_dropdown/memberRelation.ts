import { translate } from '@/core/texts/texts'

/** Whose account it is, as seen by the person who signed in, such as "Your mother". Their own account may have no relation. */
export const memberRelation = (relationship?: string | null): string => !relationship || relationship === 'self'
  ? translate('Your Account') : `${translate('Your')} ${translate(relationship.toLowerCase())}`
