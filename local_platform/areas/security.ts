/*
 * Handles a member's second sign-in step, backup codes, notification choices and password change.
 * Turning the second step on or off takes two requests: the first returns a QR picture or a
 * text-message status and changes nothing, the second checks the code and then sets or deletes
 * secondStep on the member. Backup codes and notification settings are kept per member through
 * platform.own and changed in place, so the functions here rely on getting the same objects back.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { NotificationPreference } from '@/modules/onboarding/onboardingService'
import type { NotificationSettingCategory } from '@/modules/settings/notifications/notificationService'
import type { BackupCode, TwoFactorCodeRequestAnswer, TwoFactorStatus } from '@/modules/settings/privacy_security/twoFactorAuthService'
import type { SampleMember } from '../members'
import { Refusal, wordFor } from '../platform'
import type { Asked, Handlers, Platform } from '../platform'
import { isPasswordOf } from '../secrets'
import { pictureAddress } from './files'

const { AUTH_TYPE, en: { COMMUNICATION_PREFERENCE_OPTIONS: WAYS }, TWILIO_STATUS_MAPPING, TWO_FACTOR_AUTH_METHODS: { GOOGLE } } = OV_CONSTANTS
const CODE = '123456'
const BY_APP = 'Google Authenticator'

/**
 * Tests for "not AUTH_CHOICE" because the stored type is "Authenticator App" while the status
 * answer says "Google Authenticator"; comparing with BY_APP would not match.
 */
const isByApp = ({ secondStep }: SampleMember) => !!secondStep && secondStep.two_factor_auth_type !== AUTH_TYPE.AUTH_CHOICE
const text = ({ secondStep }: SampleMember): TwoFactorCodeRequestAnswer =>
  ({ totp_url: '', sms_status: secondStep?.sms_status ?? TWILIO_STATUS_MAPPING.SMS_SENT })
function checkCode({ body }: Asked) {
  if (body.totp !== CODE) throw new Refusal(400, { data: { totp: ['The code is not right. Please try again.'] } })
}

const BACKUP_CODES = ['4821-0937', '1175-6620', '9034-2518', '6602-8841']
/**
 * The spread makes a separate array, since codes are spliced out as they are used. Handing out
 * BACKUP_CODES itself would use them up for other members and leave nothing to refill from.
 */
const backupCodesOf = (platform: Platform, member: SampleMember) => platform.own(member, 'backup codes', () => [...BACKUP_CODES])
/**
 * Makes the hyphen optional: "4821-0937" and "4821 0937" both become 48210937.
 */
const digitsOf = (code: unknown) => String(code).replace(/\D/g, '')
/** Uses up a backup code. Returns whether it was right. */
export function takeBackupCode(platform: Platform, member: SampleMember, code: unknown): boolean {
  const codes = backupCodesOf(platform, member)
  const at = codes.findIndex((one) => digitsOf(one) === digitsOf(code))
  // The test for at >= 0 must come first, because splice(-1, 1) would remove the last code after a
  // wrong entry.
  return at >= 0 && codes.splice(at, 1).length > 0
}

const way = (user_notification_preference_id: number, delivery_name: string, is_on = true) =>
  ({ user_notification_preference_id, delivery_name, is_on })
/**
 * The ids must be unique across categories, as an update finds its entry by id alone.
 */
const noticesOf = ({ member, platform }: Asked) => platform.own(member, 'notices', (): NotificationSettingCategory[] => [
  {
    category_name: 'My Health',
    notifications: [
      { notification_name: 'New test results', delivery_types: [way(1, 'Internal'), way(2, 'Email'), way(3, 'Text Message', false)] },
      { notification_name: 'Time to refill', delivery_types: [way(4, 'Email'), way(5, 'Text Message')] },
    ],
  },
  {
    category_name: OV_CONSTANTS.DEFAULT_KINFOLD_TERM,
    notifications: [{ notification_name: 'Somebody shares with you', delivery_types: [way(6, 'Internal'), way(7, 'Email')] }],
  },
])
/**
 * Flattening the lists does not copy the entries, so setting is_on on a result changes the
 * member's stored settings.
 */
const waysOf = (asked: Asked) => noticesOf(asked).flatMap(({ notifications }) => notifications).flatMap(({ delivery_types }) => delivery_types)
/** Sets the delivery types of all notifications as a new member has chosen; "Internal" stays. */
export function chooseWays(asked: Asked) {
  // A missing list counts as empty, which turns off the delivery types that have an entry in WAYS.
  const { delivery_type_list: chosen = [] } = asked.body as Partial<NotificationPreference>
  for (const way of waysOf(asked)) {
    const asWorded = WAYS.find(({ value }) => value === way.delivery_name)
    if (asWorded) way.is_on = chosen.includes(asWorded.id)
  }
}

const SPANISH: Record<string, string> = {
  'New test results': 'Resultados nuevos', 'Time to refill': 'Hora de resurtir', 'Somebody shares with you': 'Alguien comparte con usted',
}
/**
 * Builds new objects for the translated names. Writing them into the stored ones would stop
 * chooseWays from finding a delivery name in WAYS.
 */
const shownTo = (asked: Asked): NotificationSettingCategory[] => noticesOf(asked).map(({ category_name, notifications }) => ({
  category_name: wordFor(asked, category_name),
  notifications: notifications.map(({ notification_name, delivery_types }) => ({
    notification_name: wordFor(asked, notification_name, SPANISH),
    delivery_types: delivery_types.map((one) => ({ ...one, delivery_name: wordFor(asked, one.delivery_name) })),
  })),
}))

export const security: Handlers = {
  two_factor_status: {
    GET: ({ member }): TwoFactorStatus => ({
      status: member.secondStep ? 'True' : 'False',
      two_factor_auth_type: isByApp(member) ? BY_APP : AUTH_TYPE.AUTH_CHOICE,
    }),
  },
  two_factor_enable: {
    POST: ({ body, member }) => body.two_factor_auth === GOOGLE ? { totp_url: pictureAddress('QR code'), sms_status: '' } : text(member),
  },
  two_factor_enable_verify: {
    POST: (asked) => {
      checkCode(asked)
      asked.member.secondStep = asked.body.two_factor_auth === GOOGLE
        ? { two_factor_auth_type: 'Authenticator App' }
        : { two_factor_auth_type: AUTH_TYPE.AUTH_CHOICE, sms_status: TWILIO_STATUS_MAPPING.SMS_SENT }
      const codes = backupCodesOf(asked.platform, asked.member)
      // Refills the existing array, because assigning a new one to codes would not reach the
      // stored list. After two codes are used, enabling again brings back four.
      codes.splice(0, codes.length, ...BACKUP_CODES)
    },
  },
  two_factor_disable: { POST: ({ member }) => text(member) },
  two_factor_disable_verify: {
    POST: (asked) => {
      checkCode(asked)
      delete asked.member.secondStep
    },
  },
  two_factor_backup_codes: {
    GET: ({ member, platform }): BackupCode[] => backupCodesOf(platform, member).map((code) => ({ code })),
  },

  'notifications_settings.base': { GET: shownTo },
  'notifications_settings.update': {
    PUT: (asked) => {
      // The id in the address is text, so "3" finds the text message entry of "New test results".
      const found = waysOf(asked).find(({ user_notification_preference_id: id }) => String(id) === asked.ids[0])
      if (!found) throw new Refusal(400, {})
      found.is_on = !!asked.body.is_on
    },
  },

  update_password: {
    POST: ({ body, member, platform }) => {
      // This check must stay ahead of setPassword, since its throw is what leaves the old password
      // in place.
      if (!isPasswordOf(member, body.current_password)) {
        throw new Refusal(400, { data: { non_field_errors: ['The current password is not right.'] } })
      }
      platform.setPassword(member, body.new_password)
    },
  },
}
