import type { ModalInstance } from '@/core/modal/modalService'
import { captureException } from '../../errors/captureException'

interface Callbacks<Result> {
  closed?: (result: Result) => void
  dismissed?: (reason: unknown) => void
  ended?: () => void
}

/** Tells an opener by callbacks how its dialog ended. */
export function onOutcome<Result>({ result }: ModalInstance<Result>, { closed, dismissed, ended }: Callbacks<Result>) {
  result.then((value) => closed?.(value), (reason) => dismissed?.(reason)).finally(ended).catch(captureException)
}
