/**
 * All access to the phone. The native shell sets `window.OrviaShell` before the app's scripts
 * run. Features that a phone may lack are optional: check for them, not for the platform.
 */
export interface NativeShell {
  /** "android" or "ios", known from the start. */
  readonly platformId: string
  /** Resolves once everything else can be used. */
  readonly ready: Promise<void>
  readonly device: Device
  /** Listens until the returned function is called. */
  on<Name extends keyof ShellEvents>(name: Name, listener: (...payload: ShellEvents[Name]) => void): () => void

  app: {
    exit(): void
    /** Opens the phone's settings at this app's page. */
    openSettings(): Promise<void>
  }
  /** Updates the app's code between releases in the store. */
  codeUpdates: { sync(): Promise<void>, currentPackage(): Promise<{ label: string } | null> }
  webView: {
    /** An address under which the page can load a file of the phone. */
    convertFileSrc(path: string): string
  }
  statusBar: { backgroundColor(color: string): void, styleLightContent(): void, hide(): void, show(): void }
  keyboard: {
    readonly isVisible: boolean
    hide(): void
    /** Apple only, like `hideFormAccessoryBar`. */
    disableScroll(disabled: boolean): void
    hideFormAccessoryBar(hidden: boolean): void
  }

  secureStorage?: { create(namespace: string): SecureStore }
  /** Keeps values over restarts. Reading a missing one rejects with a `StorageError`. */
  nativeStorage: {
    getItem(key: string): Promise<unknown>
    setItem(key: string, value: unknown): Promise<void>
    keys(): Promise<string[]>
    remove(key: string): Promise<void>
    clear(): Promise<void>
  }
  /** Android only. */
  fingerprint?: {
    isAvailable(): Promise<FingerprintHardware>
    /** Asks for the fingerprint. */
    encrypt(config: { clientId: string, disableBackup: boolean }): Promise<{ withFingerprint?: string }>
  }
  /** Apple only. */
  touchId?: {
    /** Resolves with "face" for Face ID, or with another value for a fingerprint. Rejects if neither is set up. */
    isAvailable(): Promise<string>
    verifyFingerprintWithCustomPasswordFallback(message: string): Promise<void>
  }

  push: {
    /** While the app is in front, messages only go to `onReceived`: the phone doesn't show them. */
    start(appId: string, handlers: PushHandlers): Promise<void>
    /** Android returns `state`, Apple `status`. */
    getPermission(): Promise<{ state?: number, status?: number }>
    getIds(): Promise<{ userId: string }>
    postNotification(payload: object): Promise<void>
  }
  localNotifications?: {
    schedule(notification: LocalNotification): Promise<void>
    onClick(listener: (notification: LocalNotification) => void): void
    /** Set when a notification has opened the app. */
    readonly launchDetails?: { id: number, action: string }
    setBadge(count: number): void
    clearBadge(): void
  }
  calendar: {
    /** Opens the phone's own form for a new event. Whether the member saves it stays unknown. */
    createEventInteractively(event: CalendarEvent): Promise<void>
  }

  camera: {
    /** Path of the picture; rejects when the member backs out. */
    getPicture(options: { quality: number, source: 'camera' | 'library' }): Promise<string>
  }
  imagePicker: { getPictures(options: { quality: number, maximumImagesCount: number }): Promise<string[]> }
  /** Android only. */
  permissions: { check(name: string): Promise<boolean>, request(name: string): Promise<boolean> }
  geolocation: Pick<Geolocation, 'getCurrentPosition'>
  printer: { print(html: string, options?: { name?: string }): Promise<void> }

  inAppBrowser: { open(address: string, target?: string, options?: string): InAppBrowser }
  safariView: { isAvailable(): Promise<boolean>, show(options: SafariViewOptions): Promise<void> }
  /** Opens other apps by their link, on Android also by package. */
  appLauncher: { canLaunch(app: OtherApp): Promise<boolean>, launch(app: OtherApp): Promise<void> }
  launchNavigator: {
    /** Returns for each maps app, by its key, whether it is installed. */
    availableApps(): Promise<Record<string, boolean>>
    /** Without `options.app` the phone lets the member choose a maps app. */
    navigate(
      destination: [latitude: number, longitude: number], options?: { app?: string, start?: string },
    ): Promise<void>
  }
  bluetooth?: {
    initialize(options: { request: boolean, statusReceiver: boolean, restoreKey: string }): Promise<void>
    isEnabled(): Promise<boolean>
  }

  /** Apple only. */
  healthData?: {
    checkAuthStatus(type: string): Promise<string>
    requestAuthorization(types: { readTypes: string[], writeTypes: string[] }): Promise<void>
    querySampleType(query: HealthQuery): Promise<HealthSample[]>
    querySampleTypeAggregated(query: HealthQuery & { aggregation: 'day' }): Promise<HealthSample[]>
  }
  crashReports: {
    isCollectionEnabled(): Promise<boolean>
    setUserId(id: string): void
    setCustomKey(name: string, value: string): void
  }
  appRating: {
    initialize(): void
    requestPrompt(preferences: RatingPreferences): void
    /** Android's own dialog. Returns JSON text with `status` and `type`. */
    promptForRating(
      appId: string, title: string, message: string, rateLabel: string, cancelLabel: string, laterLabel: string,
    ): Promise<string>
  }

  /** The patient portal's own screens over the app. */
  patientPortal: {
    showMyChart(tile: {
      loginUserName: string, password: string, myChartTile: string, selectedPatientId: string, language: string
    }): Promise<void>
  }
  /** Maps of hospital buildings. Failures are a `WayfindingError`. */
  wayfinding?: {
    getLocation(): Promise<WayfindingLocation>
    getDistance(place: { placeId: string }): Promise<{ distance: number, weightedDistance: number }>
    getGeoLocation(place: { placeId: string }): Promise<{ lat: number, lon: number }>
    // Each opens a native screen, and calls `onAnswer` whenever the member does something there that concerns the app.
    showMap(options: WayfindingOptions, onAnswer: (answer: WayfindingAnswer) => void): Promise<void>
    startNavigation(options: WayfindingOptions, onAnswer: (answer: WayfindingAnswer) => void): Promise<void>
    saveParkingSpot(options: WayfindingOptions, onAnswer: (answer: WayfindingAnswer) => void): Promise<void>
  }
}

export interface Device {
  /** "Android" or "iOS". */
  platform: string
  model: string
  version: string
  uuid?: string
}

/** The phone's events. For a lost connection use the window's own "offline" and "online". */
export interface ShellEvents {
  backButton: []
  resume: [resume: Resume]
  keyboardWillShow: []
  keyboardDidShow: [keyboardHeight: number]
  keyboardDidHide: []
}
/** Android may end the app while a native screen, like the camera, is open. `resume` then brings that screen's result. */
export interface Resume {
  action?: string
  pendingResult?: { pluginServiceName: string, pluginStatus: string, result: unknown }
}

export interface SecureStore {
  /** Rejects when the phone can't keep secrets, for want of a screen lock. */
  readonly opened: Promise<void>
  keys(): Promise<string[]>
  get(key: string): Promise<string>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
}
/** Code 2: there is no such value. */
export interface StorageError { code: number }
export interface FingerprintHardware {
  isAvailable: boolean
  isHardwareDetected: boolean
  hasEnrolledFingerprints: boolean
}

export interface CalendarEvent { title: string, location?: string, notes?: string, start: Date, end: Date }

export interface PushMessage { title: string, body: string, additionalData?: { redirect_url?: string } }
export interface PushHandlers {
  onReceived(message: PushMessage): void
  onOpened(message: PushMessage, wasInFocus: boolean): void
}
export interface LocalNotification {
  id: number
  title: string
  text: string
  data?: { redirectUrl?: string }
  /** Shown also while the app is open. */
  foreground?: boolean
}

export interface InAppBrowser {
  addEventListener(name: 'loadstart' | 'loadstop' | 'exit', listener: (event: { url: string }) => void): void
  removeEventListener(name: 'loadstart' | 'loadstop' | 'exit', listener: (event: { url: string }) => void): void
  /** Resolves when the script has run in the page that is open. */
  executeScript(script: { code: string }): Promise<unknown>
  show(): void
  close(): void
}
interface SafariViewOptions {
  url: string
  transition?: string
  barColor?: string
  toolbarColor?: string
  tintColor?: string
  controlTintColor?: string
  showDefaultShareMenuItem?: boolean
}
interface OtherApp { uri?: string, packageName?: string, flags?: string[] }

export interface HealthQuery { startDate: Date, endDate: Date, sampleType: string, unit?: string, limit: number }
export interface HealthSample { startDate: string, quantity: number, [field: string]: unknown }

export interface RatingPreferences {
  storeAppURL: { ios: string, android: string }
  reviewType: { ios: string, android: string }
  simpleMode: boolean
  showPromptForInAppReview: boolean
  customLocale: Record<'title' | 'message' | 'rateButtonLabel' | 'cancelButtonLabel' | 'laterButtonLabel', string>
  callbacks: { onButtonClicked(button: number): void }
  openUrl(address: string): void
}

interface WayfindingLocation { isOnSite: boolean, placeId: string, isInParkingArea: boolean }
export interface WayfindingOptions {
  placesJsonString: string
  language: string
  placeId: string
  title?: string
  x?: number
  y?: number
}
export interface WayfindingAnswer { action: string, placeId?: string, x?: number, y?: number, type?: string }
export interface WayfindingError { error: string }

declare global {
  interface Window {
    OrviaShell?: NativeShell
    /** On the phone the last two arguments choose the browser; see `inAppBrowserService`. */
    open(
      address?: string | URL, target?: string, options?: string, unused?: unknown,
      useSafariView?: boolean | null, useRawInAppBrowser?: boolean,
    ): WindowProxy | null
  }
}
