import { shallowReactive } from 'vue'
import { OV_CONSTANTS } from '../constants'
import { configConstant } from '../environment'
import { pageAt } from '../guard/pathOpens'
import { throughOwnAccount } from '../guard/throughOwnAccount'
import { samePage } from '../guard/wantedPage'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { router } from '../router'
import { forgetWithMember } from '../storage/forgetWithMember'
import { sameSession } from '../storage/sameSession'
import { inBrowser } from '../storage/stored'
import type { LocalNotification, NativeShell } from './bridge'

interface ForegroundNotification {
  id: number
  title: string
  text: string
  redirectURL: string
  created_at: number
}

const {
  NAVIGATOR_MIXPANEL_TEXT, NOTIFICATION_BUFFER_SIZE, NOTIFICATION_CLEAR_TIMEOUT, PLATFORM_MAP, REDIRECT_URL_KEY, ROUTE_STATES: { KINFOLD_SWITCH },
  SOUNDS,
} = OV_CONSTANTS

/** Page to open from the reminder that the member has reached their destination. Stored, as the phone may close the app on the way. */
export const reminderRoute = inBrowser<string>(REDIRECT_URL_KEY, 'visitor')

/** Messages from the server and reminders of the phone. While the app is in front, it shows messages itself, as banners. */
export class PushNotificationService {
  constructor(private services: Services) {}
  /** The banners on the screen, the newest first. */
  readonly activeNotifications = shallowReactive<ForegroundNotification[]>([])
  readonly #waiting: ForegroundNotification[] = []
  #count = 0
  #sound?: HTMLAudioElement
  #started?: Promise<void>

  initialize = (shell: NativeShell) => this.#started = this.#start(shell)

  async #start({ localNotifications, push }: NativeShell) {
    this.#sound = new Audio(SOUNDS.notificationSound)
    localNotifications?.onClick((notification) => this.#openReminder(notification))
    await push.start(configConstant.ONE_SIGNAL_APP_ID, {
      onReceived: ({ title, body, additionalData }) => {
        // Messages may be about a member's health, so they don't show after sign-out.
        const isSignedIn = !!this.services.appStorage.get('auth_token')
        if (body && isSignedIn) this.newNotification({ title, text: body, redirectURL: additionalData?.redirect_url ?? '' })
      },
      onOpened: (message, wasInFocus) => { if (!wasInFocus) void this.openMessage(message.additionalData?.redirect_url) },
    })
    window.deviceToken = (await push.getIds()).userId
  }

  #openReminder({ data }: LocalNotification) {
    if (data?.redirectUrl) location.hash = data.redirectUrl
    reminderRoute.remove()
    this.services.mixPanelService.trackEvent(NAVIGATOR_MIXPANEL_TEXT, { type: 'Clicked on Destination Reached Notification' })
  }

  /** Opens a message's page. Messages are for the signed-in member, so a helper switches to their own account first. */
  async openMessage(address?: string) {
    Orvia.rootScope.toggle = false
    if (!address) return
    if (this.services.kinfoldService.isOriginalUser()) {
      location.hash = address
      return
    }
    const [isStillHere, goesOn] = [samePage(), sameSession()]
    const route = await this.#asOneself(address)
    if (!this.services.appStorage.get('auth_token')) {
      // The session has expired, so sign-in is opening. Set the address once it is open: sign-in leads on to that page.
      await router.globals.transition?.promise.catch(() => {})
      location.hash = address
    // The member has gone on to another page meanwhile: leave them there.
    } else if (!isStillHere() || !goesOn()) return
    else if (route) location.hash = route
    // The member's own account wasn't found. The account switcher offers it, too, or says what is wrong.
    else this.services.kinfoldFactory.openKfSwitcherModal()
  }
  async #asOneself(address: string) {
    const page = pageAt(address)
    // `kinfold_switch` switches to the account that its address names, so the member's own account isn't needed.
    if (!page || page.name === KINFOLD_SWITCH) return address
    const way = await throughOwnAccount(page)
    return way && router.stateService.href(KINFOLD_SWITCH, way)
  }

  /** Reports to the server where to send this member's messages. */
  async registerUserDevice() {
    const { push } = await this.services.deviceService.ready
    const permission = await push.getPermission().catch(() => undefined)
    const [asked, yes, no] = Orvia.rootScope.isAndroid ? [permission?.state, 1, 2] : [permission?.status, 2, 1]
    await this.registerDevice(asked === yes ? true : asked === no ? false : null)
  }

  async registerDevice(enabled: boolean | null) {
    const { commonUtils, deviceService, loginService } = this.services
    const { device: { platform } } = await deviceService.ready
    const device_type = (PLATFORM_MAP as Record<string, string>)[platform]
    if (!device_type) return commonUtils.captureException(new Error(`Device type ${platform} is not supported.`))
    // After sign-in by fingerprint the push service may not have set `deviceToken` yet, so wait for it.
    await this.#started?.catch(() => {})
    // Ignore a failure: the next sign-in tries again.
    await loginService.registerUserDevice({
      device_type, udid: window.deviceToken, is_remote_notification_enabled: enabled ?? undefined,
    }).catch(() => {})
  }

  newNotification(notification: Pick<ForegroundNotification, 'title' | 'text' | 'redirectURL'>) {
    const banner = { ...notification, id: this.#count++, created_at: 0 }
    if (this.activeNotifications.length < NOTIFICATION_BUFFER_SIZE) this.#show(banner)
    else this.#waiting.unshift(banner)
    Orvia.rootScope.hasPushBanners = true
  }

  #show(banner: ForegroundNotification) {
    this.activeNotifications.unshift({ ...banner, created_at: Date.now() })
    // Some phones refuse to play sounds before the first touch.
    this.#sound?.play().catch(() => {})
  }

  /** When the oldest banner's time is up, the newest waiting one takes its place. */
  refreshBuffer() {
    if (!this.#count) return
    const shown = this.activeNotifications
    const oldest = shown.at(-1)
    if (oldest && Date.now() - oldest.created_at >= NOTIFICATION_CLEAR_TIMEOUT) shown.pop()
    if (shown.length < NOTIFICATION_BUFFER_SIZE && this.#waiting.length) this.#show(this.#waiting.shift()!)
    if (!shown.length) this.cleanup()
  }

  /** Hides the space for banners. Banners still in the list show again with the next message. */
  cleanup() {
    this.#count = 0
    Orvia.rootScope.hasPushBanners = false
  }

  forget() {
    this.activeNotifications.length = this.#waiting.length = 0
    this.cleanup()
  }
}

declare module '../orvia' {
  interface Services { pushNotificationService: PushNotificationService }
  interface RootScope { hasPushBanners?: boolean }
}
declare global {
  interface Window {
    /** The push service's id for this installation. */
    deviceToken?: string
  }
}
Orvia.service('pushNotificationService', (services) => new PushNotificationService(services))
forgetWithMember({ survivesSwitch: true, forget: () => Orvia.services.pushNotificationService.forget() })
