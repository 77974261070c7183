import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { Markup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { showRefusals } from '../forms/showRefusals'
import { useForm } from '../forms/useForm'

/** The platform mails them a link and a password. */
export interface Recipient { first_name: string, last_name: string, relationship: string, email: string }

interface Mailing {
  /** Asked before anything goes out. */
  question: { heading: string, warning: string }
  share: (recipient: Recipient) => Promise<unknown>
  /** Says that it failed, for no reason that the member could mend. */
  failure: Markup
  shared: () => void
}

/** The form that mails one document to somebody, for `<recipient-fields>`. */
export function mailDocument({ failure, question, share, shared }: Mailing) {
  const { commonUtils, modalService } = Orvia.services
  const vm = reactive({
    form: useForm(), person: { first_name: '', last_name: '', relationship: '', email: '' } as Recipient,
    apiError: undefined as string | Markup | undefined, send,
  })

  /** The form takes no second press before this has ended. */
  async function send() {
    vm.apiError = undefined
    const isConfirmed = await modalService.open<void>({
      templateUrl: OV_CONSTANTS.templateUrls.eobDocShareConfirm, size: 'SIZE_414', windowClass: 'animate-bottom', resolve: question,
    }).result.then(() => true, () => false)
    if (!isConfirmed) return
    try {
      await share({ ...vm.person })
    } catch (error) {
      const { status } = error as ApiError
      const rest = showRefusals(vm.form, error)
      if (rest || !vm.form.valid) vm.apiError = rest
      else if (status === OV_CONSTANTS.settings.BAD_REQUEST) vm.apiError = translate('Please check the data you have entered')
      else if (!commonUtils.getExpectedExceptionStatusCodes().includes(status)) vm.apiError = failure
      return
    }
    shared()
  }
  return vm
}
export type MailingForm = ReturnType<typeof mailDocument>
