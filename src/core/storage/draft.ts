import { getCurrentScope, watch } from 'vue'
import { askAtClosing } from '../askToLeave'
import { isAlike } from '../sending/isAlike'
import { whenSent } from '../sending/sending'
import { inTab } from './stored'

/** What members have begun on a page waits in this tab until it is sent, whatever they look up meanwhile. */
export function draftOf<Draft extends object>(key: string) {
  const kept = inTab<{ draft: Draft, record?: string, isPlace?: boolean }>(key)
  const scope = getCurrentScope()!
  let record: string | undefined
  /** Nothing has been answered yet: it only leads back to where they were. */
  let isPlace = kept.get()?.isPlace
  let stop = () => {}
  const set = (draft: Draft) => kept.set({ draft, record, isPlace })
  return {
    get: () => kept.get()?.draft,
    set,
    /**
     * For what the platform knows already: a draft that began with another record is over, unless it can still be sent.
     * True: it is another one than before.
     */
    startFrom(onRecord: unknown, outlives = (_: Draft) => false): boolean {
      const before = record
      record = JSON.stringify(onRecord)
      const begun = kept.get()
      if (begun && !isAlike(JSON.parse(begun.record ?? 'null'), onRecord) && !outlives(begun.draft)) kept.remove()
      // Answers that come with it are none that members have begun.
      if (record !== before) stop()
      return record !== before
    },
    /** With every change from now on, beginning with the first one of the answers. */
    keep(draft: () => Draft, answers: () => unknown = draft) {
      const first = JSON.stringify(answers())
      if (!kept.get()) isPlace = true
      stop()
      scope.run(() => {
        stop = watch(draft, (now) => {
          isPlace &&= JSON.stringify(answers()) === first
          if (!isPlace || kept.get()) set(now)
        }, { deep: true })
        askAtClosing(() => {
          const begun = kept.get()
          return !!begun && !begun.isPlace
        })
      })
    },
    /** For who comes back while it is still on its way: once it has arrived, it stands in no form again. */
    whenTaken(next: () => unknown) {
      if (kept.get()) whenSent(() => {
        if (kept.get()) return
        stop()
        next()
      })
    },
    forget() {
      stop()
      kept.remove()
    },
  }
}
