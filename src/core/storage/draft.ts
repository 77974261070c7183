import { getCurrentScope, watch } from 'vue'
import { askAtClosing } from '../askToLeave'
import { isAlike } from '../sending/isAlike'
import { tellChangesLost, whenSent } from '../sending/sending'
import { inTab } from './stored'

/** Keeps a half-filled page in this tab until it is sent, also while members look at other pages. */
export function draftOf<Draft extends object>(key: string) {
  const kept = inTab<{ draft: Draft, record?: string, isPlace?: boolean }>(key)
  const scope = getCurrentScope()!
  let record: string | undefined
  /** True while nothing is answered: the draft only leads back to the step where the member was. */
  let isPlace = kept.get()?.isPlace
  let stop = () => {}
  let isChanged = () => false
  const set = (draft: Draft) => kept.set({ draft, record, isPlace })
  return {
    get: () => kept.get()?.draft,
    set,
    /**
     * Ties the draft to the platform's record. If that has changed since, `renew` fits the draft to it, or
     * drops it by returning nothing. Returns whether the record has changed since the last call.
     */
    startFrom<Known>(onRecord: Known, renew: (draft: Draft, before: Known | undefined) => Draft | undefined = () => undefined): boolean {
      const before = record
      record = JSON.stringify(onRecord)
      const begun = kept.get()
      const known = begun?.record === undefined ? undefined : JSON.parse(begun.record) as Known
      if (begun && !isAlike(known, onRecord)) {
        const renewed = renew(begun.draft, known)
        if (renewed) set(renewed)
        else kept.remove()
      }
      // Filling in answers from the new record would count as a change and be saved as a draft, so stop watching.
      if (record !== before) stop()
      return record !== before
    },
    /** Saves every change of the draft, from the first changed answer on. */
    keep(draft: () => Draft, answers: () => unknown = draft) {
      const first = JSON.stringify(answers())
      isChanged = () => JSON.stringify(answers()) !== first
      if (!kept.get()) isPlace = true
      stop()
      scope.run(() => {
        stop = watch(draft, (now) => {
          isPlace &&= !isChanged()
          if (!isPlace || kept.get()) set(now)
        }, { deep: true })
        askAtClosing(() => {
          const begun = kept.get()
          return !!begun && !begun.isPlace
        })
      })
    },
    /** For a member who comes back while the draft is being sent: calls `next` once it has arrived, so that the form starts without it. */
    whenTaken(next: () => unknown) {
      if (kept.get()) whenSent(() => {
        if (kept.get()) return
        stop()
        if (isChanged()) tellChangesLost()
        next()
      })
    },
    forget() {
      stop()
      kept.remove()
    },
  }
}
