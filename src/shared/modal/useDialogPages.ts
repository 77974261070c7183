import { getCurrentInstance, nextTick, watch } from 'vue'
import { focusNew } from '@/core/focusPage'

/** For a dialog of several pages: each begins at its top, with the focus on the dialog. */
export function useDialogPages(page: () => unknown) {
  const own = getCurrentInstance()!
  watch(page, async () => {
    await nextTick()
    const dialog = (own.proxy?.$el as Element | undefined)?.closest<HTMLElement>('.modal-dialog')
    if (!dialog) return
    dialog.closest('.modal')?.scrollTo(0, 0)
    focusNew(dialog)
  })
}
