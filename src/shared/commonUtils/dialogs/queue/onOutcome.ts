import type { ModalInstance } from '@/core/modal/modalService'
import { sameSession } from '@/core/storage/sameSession'
import { captureException } from '../../errors/captureException'

interface Callbacks<Result> {
  closed?: (result: Result) => void
  dismissed?: (reason: unknown) => void
  ended?: () => void
}

/** Tells an opener by callbacks how its dialog ended. When the session has ended with it, nobody wants to be led on. */
export function onOutcome<Result>({ result }: ModalInstance<Result>, { closed, dismissed, ended }: Callbacks<Result>) {
  const isStillHere = sameSession()
  result.then((value) => closed?.(value), (reason) => { if (isStillHere()) dismissed?.(reason) })
    .finally(() => { if (isStillHere()) ended?.() }).catch(captureException)
}
