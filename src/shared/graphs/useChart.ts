import type { Chart, ChartConfiguration } from 'chart.js'
import { onBeforeUnmount, shallowRef, watch } from 'vue'
import { loading } from '@/core/loading/loading'

/** Draws a chart on the canvas, and a new one in its stead whenever the configuration changes. `library` may be late. */
export function useChart(canvas: () => HTMLCanvasElement | null, configuration: () => ChartConfiguration) {
  const chart = shallowRef<Chart>()
  const library = loading(() => import('./chart'))

  watch([canvas, configuration, () => library.data], ([place, wanted, drawing]) => {
    chart.value?.destroy()
    chart.value = place && drawing ? new drawing.Chart(place, wanted) : undefined
  }, { immediate: true, flush: 'post' })

  onBeforeUnmount(() => chart.value?.destroy())
  return { chart, library }
}
