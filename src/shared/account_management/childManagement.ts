import type { Loading } from '@/core/loading/loading'
import type { Sending } from '@/core/sending/sending'
import type { OvForm } from '../forms/useForm'

/** What the dialog about a child's account needs of its controller. */
export interface ChildManagement {
  form: OvForm
  child: { firstName: string, email: string }
  /** Unless a later page sends it. */
  sending?: Sending
  isNotificationAlreadySent?: boolean
  /** The child is an adult, whose account nobody else can keep. */
  disableAttestation?: boolean
  /** From a page of its own, which has no dialog to close. */
  goBack?: () => void
  /** There the child has to be found first. */
  page?: Loading<unknown>
  sendNotification(): unknown
  continueToManage(): void
}
