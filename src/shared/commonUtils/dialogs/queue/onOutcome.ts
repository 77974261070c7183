import type { ModalInstance } from '@/core/modal/modalService'
import { sameSession } from '@/core/storage/sameSession'
import { captureException } from '../../errors/captureException'

interface Callbacks<Result> {
  closed?: (result: Result) => void
  dismissed?: (reason: unknown) => void
  ended?: () => void
}

/** Runs the callbacks for how a dialog ended. `dismissed` and `ended` often open a page, so they don't run once the session has ended. */
export function onOutcome<Result>({ result }: ModalInstance<Result>, { closed, dismissed, ended }: Callbacks<Result>) {
  const isStillHere = sameSession()
  result.then((value) => closed?.(value), (reason) => { if (isStillHere()) dismissed?.(reason) })
    .finally(() => { if (isStillHere()) ended?.() }).catch(captureException)
}
