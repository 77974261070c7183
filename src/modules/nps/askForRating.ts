/*
 * Asks the member to rate the app through the platform's native prompt. The settings come from one
 * of two services, depending on `usesService`, and are awaited together with the native shell.
 * Android and iOS then go separate ways: Android waits for the answer before noting that the
 * prompt is done with, while iOS notes it as soon as the prompt is requested. Both store this
 * under the same key, 'rating_modal_shown'.
 */
import { latest } from '@/core/latest'
import type { NativeShell, RatingPreferences } from '@/core/native/bridge'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { sendQuietly } from '@/core/sending/sending'
import type { AppRatingSettings } from '@/core/settings/records'
import { sameSession } from '@/core/storage/sameSession'
import { translate } from '@/core/texts/texts'

/** The store's prompt numbers its buttons: "No, Thanks" and "Rate It Now" are answers, "Remind Me Later" is none. */
const ANSWERS = [1, 3]
const SAFARI_COLORS = { barColor: '#0000ff', tintColor: '#00ffff', controlTintColor: '#00ffff' }

/**
 * Only the message differs between the stores. The texts are translated on each call, when a
 * prompt is about to open.
 */
const texts = (message: string) => ({
  title: translate('Would you mind rating the app?'), message: translate(message), rateButtonLabel: translate('Rate It Now'),
  cancelButtonLabel: translate('No, Thanks'), laterButtonLabel: translate('Remind Me Later'),
})

/**
 * Without the newer service a single request brings all the settings. With it, the rating settings
 * and the member's eligibility come from two requests and are merged, and if either fails, both
 * are lost.
 */
async function settingsOf({ dynamicSettingsService, npsService, npsV2Service }: Services, usesService: boolean) {
  if (!usesService) return npsService.getAppRatingTriggerDetail()
  const [{ app }, { show_app_rating_prompt }] = await Promise.all([
    dynamicSettingsService.anonymousDynamicSettings(), npsV2Service.getAppRatingEligibility(),
  ])
  // The eligibility stands last, so it wins over a flag of the same name in the settings.
  return { ...app?.rating, show_app_rating_prompt }
}

/** If the dashboard opens again before the settings are there, only the latest call opens the prompt. */
const newest = latest()

/** Opens the store's prompt to rate the app: on iOS once a session, on Android until the member has rated it or doesn't want to. */
export async function askForRating(services: Services, usesService: boolean) {
  // Settings that can't be loaded end the attempt silently, as a rating is never worth an error
  // message. The shell is awaited because the prompts are called on it.
  const [settings, shell] = await Promise.all([newest(settingsOf(services, usesService)).catch(() => undefined), services.deviceService.ready])
  if (!settings) return
  // On Android `android_allowed` alone decides. iOS needs both the app's id in the store and
  // `show_app_rating_prompt`.
  if (Orvia.rootScope.isAndroid) return settings.android_allowed ? askOnAndroid(services, shell) : undefined
  if (Orvia.rootScope.isIOS && settings.store_details?.ios_app_id && settings.show_app_rating_prompt) {
    askOnIOS(services, shell, settings, usesService)
  }
}

async function askOnAndroid({ appStorage, mixPanelService }: Services, { appRating }: NativeShell) {
  // Taken before the prompt opens, since the answer may come much later. If the session has
  // changed by then, nothing is stored for whoever is using the app.
  const isStillHere = sameSession()
  const { cancelButtonLabel, laterButtonLabel, message, rateButtonLabel, title } =
    texts('It\'s super quick to leave a rating on Google Play - and it\'s a huge help to us. Thank you!')
  // Not awaited yet, so that the event below is tracked when the prompt is requested rather than
  // when it is answered.
  const answered = appRating.promptForRating(Orvia.rootScope.MOBILE_APP_ID, title, message, rateButtonLabel, cancelButtonLabel, laterButtonLabel)
  mixPanelService.trackEvent('App rating prompt requested')
  const { status, type } = JSON.parse(await answered) as { status?: string, type?: string }
  // 'rated' settles the matter for any type, but 'no' does so only with the type 'fallback'. Any
  // other answer leaves the key unset.
  const isDone = status === 'rated' || (type === 'fallback' && status === 'no')
  if (isDone && isStillHere()) appStorage.set('rating_modal_shown', true)
}

function askOnIOS(
  { appStorage, mixPanelService, npsService, npsV2Service }: Services, { appRating, safariView }: NativeShell,
  { android_review_type, extra_preference, ios_review_type, store_details }: AppRatingSettings, usesService: boolean,
) {
  // `extra_preference` is spread in last, so the settings can override any of the values given
  // here.
  const preferences: RatingPreferences = {
    storeAppURL: { ios: store_details?.ios_app_id ?? '', android: store_details?.play_store_url ?? '' },
    reviewType: { ios: ios_review_type || 'AppStoreReview', android: android_review_type || 'InAppReview' },
    simpleMode: true,
    showPromptForInAppReview: false,
    customLocale: texts('It\'s super quick to leave a rating on the App Store - and it\'s a huge help to us. Thank you!'),
    callbacks: {
      // Buttons 1 and 3 are logged as answers. Button 2 puts the question off and isn't sent.
      onButtonClicked(button) {
        if (ANSWERS.includes(button)) sendQuietly(usesService ? npsV2Service.appRatingEventLog() : npsService.updateAppRatingActivity())
      },
    },
    // A check for the in-app browser that fails counts as its absence, and the address then opens
    // through `window.open`.
    async openUrl(url) {
      if (await safariView.isAvailable().catch(() => false)) void safariView.show({ url, ...SAFARI_COLORS })
      else window.open(url, '_blank', 'location=yes')
    },
    ...extra_preference,
  }
  appRating.requestPrompt(preferences)
  // Stored without waiting for a button, so closing the prompt or putting it off counts as shown,
  // too.
  appStorage.set('rating_modal_shown', true)
  mixPanelService.trackEvent('App rating prompt requested for iOS')
}
