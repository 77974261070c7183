import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

/** Title of "Back" in views from outside packages: that of the previous page, if it has one. */
export function getFromStateTitle(): string {
  const { title } = Orvia.rootScope.fromState ?? {}
  return translate(title && title !== 'Login' ? title : 'Back')
}
