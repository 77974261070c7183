import type { Chart, ChartConfiguration } from 'chart.js'
import { onBeforeUnmount, shallowRef, watch } from 'vue'

/** Draws a chart on the canvas, and a new one in its stead whenever the configuration changes. */
export function useChart(canvas: () => HTMLCanvasElement | null, configuration: () => ChartConfiguration) {
  const chart = shallowRef<Chart>()
  let isGone = false

  watch([canvas, configuration], async ([place, wanted]) => {
    const { Chart } = await import('./chart')
    if (isGone || place !== canvas() || wanted !== configuration()) return
    chart.value?.destroy()
    chart.value = place ? new Chart(place, wanted) : undefined
  }, { immediate: true, flush: 'post' })

  onBeforeUnmount(() => {
    isGone = true
    chart.value?.destroy()
  })
  return chart
}
