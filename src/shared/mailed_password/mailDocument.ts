import { reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalOptions } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '../forms/useForm'

/** The platform mails the recipient a link and a password. */
export interface Recipient { first_name: string, last_name: string, relationship: string, email: string }

interface Mailing {
  /** To confirm before the document is sent. */
  question: { heading: string, warning: string }
  /** Size of the question's dialog. */
  size?: ModalOptions['size']
  share: (recipient: Recipient) => Promise<unknown>
  /** Shown when sending fails for a reason that the member can't fix. */
  failure: Markup
  /** Shown when the platform refuses without a reason. */
  refusal?: string
  shared: () => void
}

/** The form that mails one document to somebody, for `<recipient-fields>`. */
export function mailDocument({
  failure, question, refusal = translate('Please check the data you have entered'), share, shared, size,
}: Mailing) {
  const form = useForm()
  const vm = reactive({
    form, person: { first_name: '', last_name: '', relationship: '', email: '' } as Recipient,
    mailing: sending(({ status }) => status === OV_CONSTANTS.settings.BAD_REQUEST ? refusal : failure, { form }),
    send,
  })

  /** While this promise is pending, the form ignores further presses. */
  async function send() {
    const isConfirmed = await Orvia.services.modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.eobDocShareConfirm, size, resolve: question,
    }).result.then(() => true, () => false)
    if (!isConfirmed) return
    const person = { ...vm.person }
    await vm.mailing.send(() => share(person), shared, {
      success: translate('Sent to [[fullName]].', { fullName: `${person.first_name} ${person.last_name}` }),
    })
  }

  askToLeave(() => form.dirty && !vm.mailing.isSending)
  return vm
}
export type MailingForm = ReturnType<typeof mailDocument>
