import type { ChartConfiguration, Plugin, ScriptableContext } from 'chart.js'
import { translate } from '@/core/texts/texts'
import { hasEnd, isHealthy } from './series'
import type { Band, PlotPoint } from './series'
import { tokens } from './tokens'
import type { Tokens } from './tokens'

/** More points than these are drawn as a line without bullets. */
export const MANY = 50

export interface Plot {
  points: PlotPoint[]
  band: Band
  /** Fixed ends of the value axis. */
  bounds?: { low: number, high: number }
  hasLine: boolean
  /** Doesn't mark values as healthy or unhealthy. */
  isPlain?: boolean
  /** Label of a time on the x axis. */
  label(at: number): string
  /** Label of a value on the y axis. */
  formatLabel?: (value: number) => string
}
/** Indexes of the first and last point shown. */
export type Period = [from: number, to: number]

function bandPlugin(band: Band, { good, goodSoft }: Tokens): Plugin {
  return {
    id: 'healthy-band',
    beforeDatasetsDraw({ ctx, chartArea: { left, top, right, bottom }, scales }) {
      if (!hasEnd(band)) return
      const { max, min } = band
      const place = (value: number) => Math.min(bottom, Math.max(top, scales.y!.getPixelForValue(value)))
      const [from, to] = [max === undefined ? top : place(max), min === undefined ? bottom : place(min)]
      ctx.fillStyle = goodSoft
      ctx.fillRect(left, from, right - left, to - from)
      // Forced colors remove backgrounds, so the band gets a border.
      ctx.strokeStyle = good
      if (matchMedia('(forced-colors: active)').matches) ctx.strokeRect(left, from, right - left, to - from)
    },
  }
}

/** The line's colour, which changes where the values leave the healthy range. */
function judgedLine(band: Band, { bad, good }: Tokens, { chart: { ctx, chartArea, scales } }: ScriptableContext<'line'>) {
  if (!chartArea || !hasEnd(band)) return bad
  const { max, min } = band
  const { top, bottom } = chartArea
  const place = (value: number) => Math.min(1, Math.max(0, (scales.y!.getPixelForValue(value) - top) / (bottom - top)))
  const color = ctx.createLinearGradient(0, top, 0, bottom)
  if (max !== undefined) {
    color.addColorStop(place(max), bad)
    color.addColorStop(place(max), good)
  }
  if (min !== undefined) {
    color.addColorStop(place(min), good)
    color.addColorStop(place(min), bad)
  }
  return color
}

/** The time span of the period, with room for the bullets at both ends. */
export function timesOf(points: PlotPoint[], [from, to]: Period) {
  const [first, last] = [points[from]!.at, points[to]!.at]
  const room = (last - first) * .04 || 1
  return { min: first - room, max: last + room }
}

export function lineChart({ points, band, bounds, formatLabel, hasLine, isPlain, label }: Plot, period: Period): ChartConfiguration<'line'> {
  const look = tokens()
  const { action, bad, balloon, font, good, ink, line, page, soft } = look
  const isDense = points.length > MANY
  const colors = points.map(({ value }) => isPlain ? action : isHealthy(value, band) ? good : bad)
  return {
    type: 'line',
    plugins: [bandPlugin(band, look)],
    data: {
      datasets: [{
        data: points.map(({ at, value }) => ({ x: at, y: value })),
        showLine: hasLine, borderWidth: 3, borderJoinStyle: 'round',
        borderColor: isPlain ? action : (context) => judgedLine(band, look, context),
        pointBackgroundColor: colors, pointHoverBackgroundColor: colors,
        pointBorderColor: page, pointHoverBorderColor: page, pointBorderWidth: 4, pointHoverBorderWidth: 4,
        pointRadius: isDense && hasLine ? 0 : 7, pointHoverRadius: 9,
      }],
    },
    options: {
      animation: false, maintainAspectRatio: false, font,
      interaction: { mode: 'nearest', axis: 'x', intersect: false },
      scales: {
        x: {
          type: 'linear', ...timesOf(points, period), grid: { display: false }, border: { color: ink, width: 2 },
          afterBuildTicks(axis) {
            const shown = points.filter(({ at }) => at >= axis.min && at <= axis.max)
            // `shown` may be empty for a moment: the period changes before the points do.
            axis.ticks = [...new Set([...shown.slice(0, 1), ...shown.slice(-1)].map(({ at }) => at))].map((value) => ({ value }))
          },
          ticks: { align: 'inner', color: soft, font, callback: (at) => label(Number(at)) },
        },
        y: {
          min: bounds?.low, max: bounds?.high, suggestedMin: band.min, suggestedMax: band.max,
          border: { display: false }, grid: { color: line, drawTicks: false },
          ticks: {
            maxTicksLimit: 5, color: soft, font, padding: 12,
            callback: (value) => formatLabel ? formatLabel(Number(value)) : Number(value).toLocaleString('en-US'),
          },
        },
      },
      plugins: {
        tooltip: {
          ...balloon, enabled: hasLine,
          callbacks: {
            title: ([item]) => points[item!.dataIndex]!.date,
            label: ({ dataIndex }) => `${translate('Value')}: ${points[dataIndex]!.text}`,
          },
        },
      },
    },
  }
}
