/*
 * Maps names to functions that show short messages instead of dialogs. They take different routes:
 * a helper in commonUtils, the notification stream on rootScope, the snack bar and the push
 * notification service. The messages are built when an entry is called, so their texts are
 * translated at that moment.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { showSnackBar } from '@/shared/snack_bar/showSnackBar'

const { rootScope, services: { commonUtils, pushNotificationService } } = Orvia
const { images, TOASTS_TYPES: types } = OV_CONSTANTS

/**
 * A function and not a constant, so that each use gets a fresh object; the list below spreads one
 * of them to add a display time.
 */
const saved = () =>
  ({ type: types.success, heading: translate('Success!'), body: translate('Your changes are saved.') })
/**
 * One message for each type that is sampled, with the success message twice: once as it is and
 * once with a displayTime of 10,000. The fields differ by type, for example name and points for a
 * challenge but id and title for a badge.
 */
const toasts = () => [
  { type: types.alert, heading: translate('Reminder'), body: translate('Your visit is tomorrow.') },
  saved(),
  { ...saved(), displayTime: 10_000 },
  { type: types.todo, heading: translate('To do'), body: translate('Book a check-up'), image: images.todoList },
  { type: types.challenge, heading: translate('Challenge Complete!'), name: translate('Steps'), points: 50 },
  { type: types.badge, heading: translate('New badge'), id: 1, title: translate('Steps') },
  {
    type: types.appointment_type, heading: translate('Your visit is booked'), body: translate('with'),
    name: 'Hannah Ivers', image: images.doctor,
  },
]

/**
 * 'Show Toast' sends the whole list in one synchronous loop, so all seven messages are emitted in
 * order without a pause between them.
 */
export default {
  'Success': () => commonUtils.showSuccessToast(translate('Your changes are saved.')),
  'Show Toast': () => toasts().forEach((toast) => rootScope.notification.next(toast)),
  'Toast': () => showSnackBar(translate('Thanks you! Form has been submitted successfully.'), { timeout: 5000 }),
  'Toast with a way back': () => showSnackBar(translate('Removed'), { actionText: translate('Undo') }),
  'Notification': () => pushNotificationService.newNotification({
    title: translate('Reminder Added.'), text: translate('We remind you every morning.'), redirectURL: '/dashboard',
  }),
}
