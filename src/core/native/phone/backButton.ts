/*
 * Decides what the phone's back button does. Whatever is open within the page goes first; after
 * that the route decides between leaving the app, asking before that, and going back in the
 * history.
 */
import { backWithinPage } from '../../backBySteps'
import { OV_CONSTANTS } from '../../constants'
import { Orvia } from '../../orvia'
import { router } from '../../router'
import { translate } from '../../texts/texts'
import type { NativeShell } from '../bridge'

export function pressBack({ app }: Pick<NativeShell, 'app'>) {
  // Has to come first: over a dialog on the dashboard, Back leaves the dialog and doesn't ask
  // about the exit.
  if (backWithinPage()) return
  const { current: { name = '' }, params: { page } } = router.globals
  // No page and "1" both count as the first; on "2" of sign-in, Back goes back in the history.
  const isFirstPage = !page || Number(page) === 1
  if (['login', 'jwt_login'].includes(name) && isFirstPage) app.exit()
  else if (name === OV_CONSTANTS.ROUTE_STATES.DASHBOARD) askBeforeExit(() => app.exit())
  else history.back()
}

/**
 * `exit` runs from the Exit button alone.
 */
function askBeforeExit(exit: () => void) {
  Orvia.services.commonUtils.genericInfoModal({
    image: OV_CONSTANTS.images.alerts,
    removeImgBg: true,
    hideClose: true,
    heading: translate('Do you want to exit the app?'),
    paragraphs: [translate('You will be logged out and need to log back in.')],
    buttons: [
      { id: 'acceptAction', text: translate('Exit'), class: 'orvia-btns__primary', onClick: exit },
      { id: 'declineAction', text: translate('Cancel'), class: 'orvia-btns__secondary' },
    ],
  })
}
