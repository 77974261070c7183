/*
 * Loads the featured content through the dashboard service and exposes the loading state as part
 * of a reactive object.
 */
import { reactive } from 'vue'
import { loading } from '@/core/loading/loading'
import type { Services } from '@/core/orvia'

export function DashboardFeatureContentCtrl({ dashboardService }: Services) {
  return reactive({ content: loading(() => dashboardService.getFeatureContentDetail()) })
}
export type DashboardFeatureContentCtrl = ReturnType<typeof DashboardFeatureContentCtrl>
