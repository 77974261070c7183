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
  heading: string
  /** Name of the document in the password dialog. */
  documentTitle: string
  /** Heading above the open document. */
  documentHeading?: string
  /** Name of the person who shared it. */
  detail: () => Promise<{ first_name: string, last_name: string }>
  /** The document's address, for the right password. */
  access: (password: string) => Promise<string>
  /** HTTP status for an unknown link. */
  unknown?: number
  /** Shown when the sharer can't be loaded. */
  failure?: Markup
  /** Size of the password dialog. */
  size?: ModalOptions['size']
}

/** A shared document, for people without an account. Nothing of it shows before the password. */
export function shareAccess({
  access, detail, documentHeading, documentTitle, failure, heading, size, unknown = OV_CONSTANTS.settings.NOT_FOUND,
}: Shared) {
  // The answer is empty when the sharer has no name.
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
