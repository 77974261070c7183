/*
 * Holds the support form: the ticket, its categories and the state of its sending. `send()` posts
 * the ticket and, after success, empties it, resets the form and opens a thank-you dialog; after a
 * failure both stay for another try. Going back passes through `askToLeave`, which looks at
 * whether the form is dirty.
 */
import { reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { isVelmont } from '@/core/edition'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalsOf } from '@/core/rest/refusals'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { useForm } from '@/shared/forms/useForm'
import type { Choice } from '@/shared/records/choice'

/** After a 503 the ticket surely hasn't arrived; after a lost answer it may have. */
const OVERLOADED = 503
/**
 * A function rather than a constant, so that each ticket is a new object and typing never changes
 * the empty one.
 */
const emptyTicket = () => ({ category: undefined as Choice | undefined, subject: '', detail: '' })

/** Writes to the support team. What was typed stays until the message has arrived. */
export function SupportEmailCtrl({ commonUtils, mixPanelService, supportService }: Services) {
  const form = useForm()
  // A 400 shows the platform's reason that belongs to no field, kept under the empty key: of "Too
  // many tickets." and "Wait." it is the first. Without one a general text shows. Other errors get
  // the text about refreshing.
  const failure = (error: unknown) => (error as ApiError | undefined)?.status === OV_CONSTANTS.settings.BAD_REQUEST
    ? refusalsOf(error)[''] ?? translate('Incorrect data provided. Please try again with correct data.')
    : translateMarkup('An error occurred for support email. [[startAnchor]] Please refresh. [[endAnchor]] If problem persists, please contact us at [[email]]')
  const vm = reactive({
    form, failure, track, send,
    categories: loading(async () => (await supportService.getSupportEmailCategories()).category_choices),
    ticket: emptyTicket(),
    sending: sending(failure, { form, outcomes: { [OVERLOADED]: failure } }),
    isBack: !!readWayBack().back,
    goBack() {
      track('Clicked Back')
      return leaving(() => leadBack('support'))
    },
  })
  // Declared after `vm` but used only when `goBack()` runs. The function reads `dirty` at that
  // moment, not now.
  const leaving = askToLeave(() => form.dirty)

  function track(event: string) { if (isVelmont()) mixPanelService.trackEvent(event) }

  function send() {
    track('Clicked Send Email')
    // Only the category's id is sent, so one must be chosen: category 1 goes out as `category: 1`
    // beside the subject and detail.
    const { category, ...texts } = vm.ticket
    return vm.sending.send(() => supportService.sendSupportEmail({ category: category!.id, ...texts }), () => {
      vm.ticket = emptyTicket()
      form.reset()
      commonUtils.genericInfoModal({
        heading: translate('Thank you!'), image: OV_CONSTANTS.images.mail,
        paragraphs: [translate('We\'ve received your support ticket and will begin working on it as soon as possible! In the meantime, you should receive a confirmation email shortly.')],
        buttons: [{ text: translate('Got it') }],
      })
    }, { success: translate('Your message has been sent.') })
  }

  if (isVelmont()) commonUtils.updateMixpanelText('Support', 'Email Us')
  return vm
}
export type SupportEmailCtrl = ReturnType<typeof SupportEmailCtrl>
