import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

/** What views from outside packages call their way back: the title of the one before, where it brought one along. */
export function getFromStateTitle(): string {
  const { title } = Orvia.rootScope.fromState ?? {}
  return translate(title && title !== 'Login' ? title : 'Back')
}
