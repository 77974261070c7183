/*
 * Loads the history of earlier shares for a dialog and exposes it together with its loading state.
 */
import { reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'

export function ShareClinicalHistoryModalCtrl({ clinicalSummaryService }: Services) {
  return reactive({ history: loading(() => clinicalSummaryService.getClinicalSummaryShareHistory()) })
}
export type ShareClinicalHistoryModalCtrl = ReturnType<typeof ShareClinicalHistoryModalCtrl>
