import { reactive } from 'vue'
import { leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { pageOpens, pathOpens } from '@/core/guard/pathOpens'
import { leadBack, leaveFor, openPage, openPath } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { translate } from '@/core/texts/texts'
import { after } from '@/core/timers'
import { showToasts } from '@/core/toasts'
import type { ToastMessage } from '@/core/toasts'
import { levelBefore, readWayBack } from '@/core/wayBack'
import type { BackParams } from '@/core/wayBack'
import { challengeHeading } from './challengeTexts'

export interface Toast extends ToastMessage {
  key: number
  isShown: boolean
}

const { SCREEN_VIEWS, TIME_FOR_CLOSING_TOAST, TOASTS_MIXPANEL_TEXT, TOASTS_TYPES } = OV_CONSTANTS
/** Pages that offer challenges. */
const OFFERS = ['program_detail', 'care_need_detail', 'journey_detail']
const MOST_AT_ONCE = 3
const STAGGER = 1_000
/** Duration of the slide-in, which doesn't count as display time. */
const ENTERING = 320

/** Shows at most three messages at a time, one second apart. */
export function ToastCtrl({ mixPanelService, modalService }: Services) {
  const vm = reactive({
    /** The toasts on screen and the waiting ones, oldest first. */
    toasts: [] as Toast[],
    isSwiping: false,
    remove, goToBadgeDetail, goToChallengeRedirection,
  })
  let lastKey = -1
  let received = 0
  const onScreen = () => vm.toasts.filter(({ isShown }) => isShown).length

  function receive(message: ToastMessage) {
    vm.toasts.push({ ...message, key: ++lastKey, isShown: false })
    const toast = vm.toasts.at(-1)!
    after(STAGGER * received++, () => renderToast(toast))
  }

  /** Shows the toast if there is room, unless it already shows or was removed. */
  function renderToast(toast: Toast) {
    if (toast.isShown || onScreen() >= MOST_AT_ONCE || !vm.toasts.includes(toast)) return
    toast.isShown = true
    toast.heading = headingOf(toast)
    mixPanelService.trackEvent(TOASTS_MIXPANEL_TEXT.shown)
    after(ENTERING + (toast.displayTime || TIME_FOR_CLOSING_TOAST), () => remove(toast.key))
  }

  function remove(key: number) {
    const index = vm.toasts.findIndex((toast) => toast.key === key)
    if (index < 0) return
    const [{ heading }] = vm.toasts.splice(index, 1) as [Toast]
    mixPanelService.trackEvent(TOASTS_MIXPANEL_TEXT.dismissed, { notificationMessage: heading })
    openUnopenedToasts()
  }

  function openUnopenedToasts() {
    const next = vm.toasts.find(({ isShown }) => !isShown)
    if (next) return renderToast(next)
    received = 0
    Orvia.broadcast('waitForAnotherModal', false)
  }

  /** Toasts can be pressed while a dialog is open. Leaving the page closes the dialog, too. */
  function leave(go: () => void) {
    if (Orvia.rootScope.isAppFreezeModalOpened) return
    void leavePage(() => {
      modalService.dismissAll()
      go()
    })
  }

  function goToBadgeDetail({ heading, id: badgeId }: Toast) {
    if (vm.isSwiping || !pageOpens('badge_details')) return
    mixPanelService.trackEvent(
      TOASTS_MIXPANEL_TEXT.cta_engaged, { notificationMessage: heading, notificationId: badgeId })
    leave(() => { void openPage('badge_details', { badgeId }) })
  }

  function goToChallengeRedirection(url?: string) {
    if (vm.isSwiping) return
    const mayOpenJourneys = Orvia.rootScope.memberPermissions?.journey_permission && pageOpens('journeys')
    const offer = router.globals.current.name === SCREEN_VIEWS.challengeDetails ? undefined : wayToOffer(readWayBack())
    // "Back" then leads to the journeys, not to the finished challenge.
    if (url && pathOpens(url)) leave(() => openPath(url, mayOpenJourneys ? { back: 'journeys', params: router.globals.params } : undefined))
    else if (offer) leave(() => { void leadBack('journeys', {}, { to: offer }) })
    else if (mayOpenJourneys) leave(() => { void leaveFor('journeys') })
  }

  // Toasts are about one member, so they go at sign-out or a switch.
  forgetWithMember({ forget() {
    vm.toasts = []
    received = 0
  } })
  showToasts(receive)
  return vm
}
export type ToastCtrl = ReturnType<typeof ToastCtrl>

function headingOf(toast: Toast) {
  const { heading, title: badgeTitle, type } = toast
  if (type === TOASTS_TYPES.badge) return translate('You earned the [[badgeTitle]] badge!', { badgeTitle })
  return type === TOASTS_TYPES.challenge ? challengeHeading(toast) : heading
}

/** The way back to the page where the member took up the challenge, if there is one. */
function wayToOffer(level: BackParams): BackParams | undefined {
  while (level.back && !OFFERS.includes(level.back)) level = levelBefore(level)
  return level.back ? level : undefined
}
