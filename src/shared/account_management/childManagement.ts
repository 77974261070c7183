import type { Loading } from '@/core/loading/loading'
import type { Sending } from '@/core/sending/sending'
import type { OvForm } from '../forms/useForm'

/** What the dialog about a child's account needs from its controller. */
export interface ChildManagement {
  form: OvForm
  child: { firstName: string, email: string }
  /** Missing when a later page sends the invitation. */
  sending?: Sending
  isNotificationAlreadySent?: boolean
  /** The child is an adult by now, so nobody else can manage the account. */
  disableAttestation?: boolean
  /** Set on the full page, which has no dialog to close. */
  goBack?: () => void
  /** Set on the full page, which has to load the child first. */
  page?: Loading<unknown>
  sendNotification(): unknown
  continueToManage(): void
}
