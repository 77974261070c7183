import { Orvia } from '@/core/orvia'
import { markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'

/** Error message for an action, such as "updating your appointments". */
export const actionFailure = (msg: string) => Orvia.rootScope.liveChatDisabled
  ? translate('An error occurred when [[msg]]. Please try again.', { msg })
  : markup`${translate('An error occurred when [[msg]]. Please try again, and if the problem persists,', { msg })} <a href="" data-action="chat">${translate('contact Support.')}</a>`
