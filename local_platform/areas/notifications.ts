/*
 * Serves a member's notifications and the counts of unread notifications and open to-dos. The
 * state is one box per member, holding the list and the unread number, and the handlers reach it
 * through `boxOf`, which first brings it in line with the current family. The to-do count is taken
 * from the onboarding handler, so both areas agree. Reading the list does not mark it as read; a
 * PUT to the count does.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { OnboardingTaskList } from '@/modules/onboarding/onboardingService'
import type { MemberNotification, NotificationCounts } from '@/modules/settings/notifications/notificationService'
import { hundreds } from '../hundreds'
import { isSpanish, Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'
import { day } from '../world'
import { familyOf, pageOf } from './kinfold'
import { onboarding } from './onboarding'

const { images } = OV_CONSTANTS

/**
 * `sent(2, '09:30')` is half past nine two days ago, written without a time zone.
 */
const sent = (daysAgo: number, time: string) => `${day(-daysAgo)}T${time}:00`
/** The notification is removed when the relative `username` leaves the family. */
interface Told extends MemberNotification { username?: string, spanish?: string }
/**
 * Samples run from newest to oldest, and `boxOf` cuts them from the front, so a member with two
 * gets 41 and 42. The script in the last message would change the page's title if the app ran it.
 */
const samples = (): Told[] => [
  {
    id: 41, message: 'Your <b>Vitamin D</b> result is in.', spanish: 'Ya está su resultado de <b>vitamina D</b>.',
    notification: { created_at: sent(2, '09:30'), internal_redirect_url: '/health-id/labs/', notification_image: images.labs_null },
  },
  {
    id: 42, message: 'Time to refill Metformin: 5 days are left.', clicked: true,
    spanish: 'Es hora de resurtir Metformin: le queda para 5 días.',
    notification: {
      created_at: sent(9, '08:00'), internal_redirect_url: '/medications-pharmacies/',
      notification_type: { image: images.capsule },
    },
  },
  {
    id: 43, username: 'ben',
    message: `Ben shared <a href="${pageOf('ben', 'labs')}">his labs</a> and <a href="${pageOf('ben', 'allergies')}">his allergies</a> with you.`,
    spanish: `Ben comparte <a href="${pageOf('ben', 'labs')}">sus análisis</a> y <a href="${pageOf('ben', 'allergies')}">sus alergias</a> con usted.`,
    notification: { created_at: sent(15, '17:45') },
  },
  {
    id: 44, message: 'Flu shots are free until March.<script>document.title = "taken"</script>',
    spanish: 'Las vacunas contra la gripe son gratis hasta marzo.', notification: { created_at: sent(22, '12:00') },
  },
]
/**
 * IDs start at 1,000, well away from those of the samples, and a higher index means an older
 * notification.
 */
const many = () => hundreds((index, first, last): MemberNotification =>
  ({ id: 1_000 + index, message: `${first} ${last} shared labs with you.`, notification: { created_at: sent(index + 1, '09:30') } }))

interface Box { list: Told[], unread: number }
function boxOf(asked: Asked) {
  const { member, platform } = asked
  const box = platform.own(member, 'notifications', (): Box => {
    // `hasHundreds` wins over `notifications`, and a member with neither gets an empty box.
    const list = member.hasHundreds ? many() : samples().slice(0, member.notifications ?? 0)
    return { list, unread: list.length }
  })
  // Checked at each access, so a relative's notification goes at the first call after they leave
  // the family. This replaces the array, so callers should hold on to the box rather than an
  // earlier `list`.
  box.list = box.list.filter(({ username }) => !username || familyOf(asked).some(({ name }) => name === username))
  // Keeps unread from exceeding what is left: with three unread and one of them removed, the count
  // falls to two.
  box.unread = Math.min(box.unread, box.list.length)
  return box
}
/**
 * Calls the onboarding GET directly, so a to-do that is completed or reopened there changes this
 * number as well.
 */
const countsOf = (asked: Asked): NotificationCounts => ({
  notification_count: boxOf(asked).unread,
  todo_count: (onboarding.onboarding_task_list!.GET!(asked) as OnboardingTaskList).incomplete_task!.length,
})
/**
 * Gives the index, which removal needs for `splice`. Refusing here keeps -1 from reaching the
 * callers, where it would remove the last entry.
 */
function find({ list }: Box, id?: string) {
  const index = list.findIndex((one) => String(one.id) === id)
  if (index < 0) throw new Refusal(400, { detail: 'There is no such notification.' })
  return index
}

export const notifications: Handlers = {
  internal_notification_count: {
    GET: countsOf,
    PUT: (asked) => {
      // The notifications themselves stay; the answer already carries the new counts.
      boxOf(asked).unread = 0
      return countsOf(asked)
    },
  },
  notifications: {
    // The Spanish text replaces `message` and is not sent as a field of its own. When the member
    // reads English or there is no translation, spreading the falsy value adds nothing and the
    // original message stands.
    GET: (asked) => boxOf(asked).list.map(({ spanish, ...one }) => ({ ...one, ...isSpanish(asked) && spanish && { message: spanish } })),
  },
  remove_notification: {
    DELETE: (asked) => {
      const box = boxOf(asked)
      // `unread` is not lowered here; the next `boxOf` caps it at the new length.
      box.list.splice(find(box, asked.ids[0]), 1)
    },
  },
  clear_notifications: { DELETE: (asked) => { Object.assign(boxOf(asked), { list: [], unread: 0 }) } },
  'clicked_notifications.clicked': {
    POST: (asked) => {
      const box = boxOf(asked)
      // Marks the kept entry, so the next list shows it as clicked. The unread number is separate
      // and does not change.
      box.list[find(box, asked.ids[0])]!.clicked = true
    },
  },
}
