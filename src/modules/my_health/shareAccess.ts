import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'
import { askMailedPassword } from '@/shared/mailed_password/askMailedPassword'

interface Shared {
  documentTitle: string
  /** Who has shared it. */
  detail: () => Promise<{ first_name: string, last_name: string }>
  /** The document's address, for the right password. */
  access: (password: string) => Promise<string>
}

/** What somebody without an account was sent a link to. Nothing of it shows before the password. */
export function shareAccess({ access, detail, documentTitle }: Shared) {
  const vm = reactive({ sharer: loading(detail), document: undefined as string | undefined })
  watch(() => vm.sharer.data, async (sharer) => {
    if (!sharer) return
    const fullName = [sharer.first_name, sharer.last_name].filter(Boolean).join(' ')
    vm.document = await askMailedPassword({ fullName, documentTitle, access }).catch(() => undefined)
  })
  return vm
}
export type SharedView = ReturnType<typeof shareAccess>

const { BAD_REQUEST, NOT_FOUND } = OV_CONSTANTS.settings
export const shareFailure = (error: unknown) => [BAD_REQUEST, NOT_FOUND].includes((error as ApiError | undefined)?.status ?? 0)
  ? translateMarkup('Oops 404! The given URL is not valid.')
  : translateMarkup('An error occurred while getting share details. Please contact us at [[email]].')
