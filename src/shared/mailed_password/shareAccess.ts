import { computed, onScopeDispose, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ModalInstance, ModalOptions } from '@/core/modal/modalService'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import { askMailedPassword } from './askMailedPassword'

interface Shared {
  /** Names the page. */
  heading: string
  /** Ends the question for the password. */
  documentTitle: string
  /** Stands above the open document. */
  documentHeading?: string
  /** Who has shared it. */
  detail: () => Promise<{ first_name: string, last_name: string }>
  /** The document's address, for the right password. */
  access: (password: string) => Promise<string>
  /** How the platform answers for a link that it doesn't know. */
  unknown?: number
  /** Stands in the place of a document that can't be asked for. */
  failure?: Markup
  /** Of the question for the password. */
  size?: ModalOptions['size']
}

/** What somebody without an account was sent a link to. Nothing of it shows before the password. */
export function shareAccess({
  access, detail, documentHeading, documentTitle, failure, heading, size, unknown = OV_CONSTANTS.settings.NOT_FOUND,
}: Shared) {
  // Whoever has no name can share, too.
  const sharer = loading(async () => await detail() ?? { first_name: '', last_name: '' })
  const vm = reactive({
    documentHeading, heading, sharer, fullName: '',
    /** The password was right. */
    isOpen: false,
    document: undefined as string | undefined,
    failure: computed(() => (sharer.error as ApiError | undefined)?.status === unknown
      ? translateMarkup('Oops 404! The given URL is not valid.')
      : failure ?? translateMarkup('An error occurred while getting share details. Please contact us at [[email]].')),
  })
  let question: ModalInstance<string> | undefined
  watch(() => sharer.data, (person) => {
    if (!person) return
    vm.fullName = Orvia.services.commonUtils.sanitizeInput([person.first_name, person.last_name].filter(Boolean).join(' '))
    question = askMailedPassword({ fullName: vm.fullName, documentTitle, access, size })
    question.result.then((document) => Object.assign(vm, { document, isOpen: true }), () => {})
  })
  onScopeDispose(() => question?.dismiss())
  return vm
}
export type SharedView = ReturnType<typeof shareAccess>
