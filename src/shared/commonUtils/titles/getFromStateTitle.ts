import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { getTranslatedTitle } from './getTranslatedTitle'

/** What the way back is called: the title of the screen before, unless that was the sign-in. */
export function getFromStateTitle(): string {
  const title = getTranslatedTitle(Orvia.rootScope.fromState?.name ?? '')
  return title && title !== translate('Login') ? title : translate('Back')
}
