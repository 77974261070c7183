import type { Chart, ChartConfiguration } from 'chart.js'
import { onBeforeUnmount, shallowRef, watch } from 'vue'
import { loading } from '@/core/loading/loading'

/** Print width in pixels, which fits any paper. At window width a graph would be cut off, or too small to read. */
const ON_PAPER = 640

/** Draws a chart on the canvas, and a new one whenever the configuration changes. `library` says whether the chart library has loaded. */
export function useChart(canvas: () => HTMLCanvasElement | null, configuration: () => ChartConfiguration) {
  const chart = shallowRef<Chart>()
  const library = loading(() => import('./chart'))

  watch([canvas, configuration, () => library.data], ([place, wanted, drawing]) => {
    chart.value?.destroy()
    chart.value = place && drawing ? new drawing.Chart(place, wanted) : undefined
  }, { immediate: true, flush: 'post' })

  const fitPaper = () => chart.value?.resize(ON_PAPER, chart.value.height)
  const fitWindow = () => chart.value?.resize()
  addEventListener('beforeprint', fitPaper)
  addEventListener('afterprint', fitWindow)

  onBeforeUnmount(() => {
    removeEventListener('beforeprint', fitPaper)
    removeEventListener('afterprint', fitWindow)
    chart.value?.destroy()
  })
  return { chart, library }
}
