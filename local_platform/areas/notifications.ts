import { OV_CONSTANTS } from '@/core/constants'
import type { OnboardingTaskList } from '@/modules/onboarding/onboardingService'
import type { MemberNotification, NotificationCounts } from '@/modules/settings/notifications/notificationService'
import { Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'
import { onboarding } from './onboarding'

const { images } = OV_CONSTANTS

const labs: MemberNotification = {
  id: 41, message: 'Your <b>Vitamin D</b> result is in.',
  notification: { created_at: '2026-12-21T09:30:00', internal_redirect_url: '/health-id/labs/', notification_image: images.labs_null },
}
const refill: MemberNotification = {
  id: 42, message: 'Time to refill Lisinopril: 5 days are left.', clicked: true,
  notification: {
    created_at: '2026-12-19T08:00:00', internal_redirect_url: '/medications-pharmacies/',
    notification_type: { image: images.capsule },
  },
}
const samples: Record<string, MemberNotification[]> = {
  ada: [labs, refill],
  alma: [
    labs, refill,
    {
      id: 43, message: 'Ben shared <a href="/health-id/labs/">his labs</a> and <a href="/health-id/allergies/">his allergies</a> with you.',
      notification: { created_at: '2026-12-15T17:45:00' },
    },
    {
      id: 44, message: 'Flu shots are free until March.<script>document.title = "taken"</script>',
      notification: { created_at: '2026-12-01T12:00:00' },
    },
  ],
}

interface Box { list: MemberNotification[], unread: number }
function boxOf({ member, platform }: Asked) {
  const list = structuredClone(samples[member.name] ?? [])
  return (platform.kept[`notifications-${member.name}`] ??= { list, unread: list.length }) as Box
}
const countsOf = (asked: Asked): NotificationCounts => ({
  notification_count: boxOf(asked).unread,
  todo_count: (onboarding.onboarding_task_list!.GET!(asked) as OnboardingTaskList).incomplete_task!.length,
})
function find({ list }: Box, id?: string) {
  const index = list.findIndex((one) => String(one.id) === id)
  if (index < 0) throw new Refusal(400, { detail: 'There is no such notification.' })
  return index
}

export const notifications: Handlers = {
  internal_notification_count: {
    GET: countsOf,
    PUT: (asked) => {
      boxOf(asked).unread = 0
      return countsOf(asked)
    },
  },
  notifications: { GET: (asked) => boxOf(asked).list },
  remove_notification: {
    DELETE: (asked) => {
      const box = boxOf(asked)
      box.list.splice(find(box, asked.ids[0]), 1)
    },
  },
  clear_notifications: { DELETE: (asked) => { Object.assign(boxOf(asked), { list: [], unread: 0 }) } },
  'clicked_notifications.clicked': {
    POST: (asked) => {
      const box = boxOf(asked)
      box.list[find(box, asked.ids[0])]!.clicked = true
    },
  },
}
