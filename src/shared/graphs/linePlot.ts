import type { ChartConfiguration, Plugin, ScriptableContext } from 'chart.js'
import { translate } from '@/core/texts/texts'
import { hasEnd, isHealthy } from './series'
import type { Band, PlotPoint } from './series'
import { tokens } from './tokens'
import type { Tokens } from './tokens'

/** More points than these are drawn as a line without bullets. */
export const MANY = 50

export interface Plot {
  /** What the values are, if the page doesn't say it. */
  name?: string
  points: PlotPoint[]
  band: Band
  /** Fixed ends of the value axis. */
  bounds?: { low: number, high: number }
  hasLine: boolean
  /** Doesn't mark values as healthy or unhealthy. */
  isPlain?: boolean
  /** Interrupts the line where readings are missing. */
  hasGaps?: boolean
  /** Label of a point's `date` on the x axis. */
  label(date: string): string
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

/** Watches measure every few seconds during exercise, so half an hour without a reading is no gap yet. */
const SHORTEST_GAP = 1_800_000
/** The longest time between two readings that the line spans: five times the usual one. */
export function longestStep(points: PlotPoint[]) {
  const steps = points.slice(1).map(({ at }, index) => at - points[index]!.at).filter(Boolean).sort((one, other) => one - other)
  // Blood pressures are often taken three times in a row, so the median would be too short.
  const usual = steps[Math.floor(steps.length * .75)] ?? Infinity
  return Math.max(5 * usual, SHORTEST_GAP)
}
/** The points on both sides of the widest gap in the line. */
export function widestGap(points: PlotPoint[], longest: number) {
  let gap: { from: PlotPoint, until: PlotPoint } | undefined
  points.slice(1).forEach((until, index) => {
    const from = points[index]!
    if (until.at - from.at <= longest) return
    gap = { from, until }
    longest = until.at - from.at
  })
  return gap
}

/** For each point, all points of its line, from one gap to the next. */
function linesThrough(points: PlotPoint[], longest: number) {
  let line: PlotPoint[] = []
  return points.map((point) => {
    if (point.at - (line.at(-1) ?? point).at > longest) line = []
    line.push(point)
    return line
  })
}

/** Bullets that are closer than this, in pixels, are drawn without the ring, which would hide the next one. */
const CLOSE = 14
/** Radius of a bullet without the ring. */
const SMALL = 4

export function lineChart({ points, band, bounds, formatLabel, hasGaps, hasLine, isPlain, label }: Plot, period: Period): ChartConfiguration<'line'> {
  const look = tokens()
  const { action, bad, balloon, font, good, ink, line, page, soft } = look
  const isDense = points.length > MANY
  const longest = hasGaps ? longestStep(points) : Infinity
  const neighbours = (index: number) => [points[index - 1], points[index + 1]].filter((point) => !!point)
  const lines = linesThrough(points, longest)
  /** Whether the line through a point is smaller than a bullet, so that the point needs one to be seen. */
  const needsBullet = ({ chart: { scales: { x, y } }, dataIndex }: ScriptableContext<'line'>) => lines[dataIndex]!.every(({ at, value }, _, [first]) =>
    Math.hypot(x!.getPixelForValue(at) - x!.getPixelForValue(first!.at), y!.getPixelForValue(value) - y!.getPixelForValue(first!.value)) < 2 * SMALL)
  const isCrowded = ({ chart: { scales: { x, y } }, dataIndex }: ScriptableContext<'line'>) => {
    const placeOf = ({ at, value }: PlotPoint) => [x!.getPixelForValue(at), y!.getPixelForValue(value)] as const
    const [left, top] = placeOf(points[dataIndex]!)
    return neighbours(dataIndex).map(placeOf).some((other) => Math.hypot(left - other[0], top - other[1]) < CLOSE)
  }
  const colors = points.map(({ isBad, value }) => isPlain ? action : !isBad && isHealthy(value, band) ? good : bad)
  return {
    type: 'line',
    plugins: [bandPlugin(band, look)],
    data: {
      datasets: [{
        data: points.map(({ at, value }) => ({ x: at, y: value })),
        showLine: hasLine, spanGaps: longest, borderWidth: 3, borderJoinStyle: 'round',
        borderColor: isPlain ? action : (context) => judgedLine(band, look, context),
        pointBackgroundColor: colors, pointHoverBackgroundColor: colors,
        pointBorderColor: page, pointHoverBorderColor: page, pointHoverBorderWidth: 4, pointHoverRadius: 9,
        pointBorderWidth: (point) => isCrowded(point) ? 0 : 4,
        pointRadius: (point) => isDense && hasLine && !needsBullet(point) ? 0 : isCrowded(point) ? SMALL : 7,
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
          ticks: { align: 'inner', color: soft, font, callback: (at) => label(points.find((point) => point.at === at)!.date) },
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
