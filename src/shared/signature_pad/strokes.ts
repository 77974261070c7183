export interface Point { x: number, y: number }
export type Stroke = Point[]

const PEN = 2.5
const MARGIN = 4
/** Pixels per point, enough for printing. */
const SHARPNESS = 2

/** Strokes up to this size are dots, as fingers tremble. */
const DOT = 8

function sizeOf(points: Point[]) {
  const [xs, ys] = [points.map(({ x }) => x), points.map(({ y }) => y)]
  const [left, top] = [Math.min(...xs), Math.min(...ys)]
  return { left, top, width: Math.max(...xs) - left, height: Math.max(...ys) - top }
}

export function isLine(stroke: Stroke) {
  const { height, width } = sizeOf(stroke)
  return Math.max(width, height) > DOT
}

/** One smooth line for each stroke; a mere tap leaves a dot. */
export function drawStrokes(brush: CanvasRenderingContext2D, strokes: Stroke[]) {
  Object.assign(brush, { lineWidth: PEN, lineCap: 'round', lineJoin: 'round', strokeStyle: 'rgb(0, 0, 0)' })
  brush.beginPath()
  for (const stroke of strokes) {
    const [first, ...rest] = stroke
    brush.moveTo(first!.x, first!.y)
    rest.forEach((point, index) => {
      const next = rest[index + 1] ?? point
      brush.quadraticCurveTo(point.x, point.y, (point.x + next.x) / 2, (point.y + next.y) / 2)
    })
    if (!rest.length) brush.lineTo(first!.x + 0.01, first!.y)
  }
  brush.stroke()
}

function paint(width: number, height: number, draw: (brush: CanvasRenderingContext2D) => void) {
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(width * SHARPNESS)
  canvas.height = Math.ceil(height * SHARPNESS)
  const brush = canvas.getContext('2d')!
  brush.scale(SHARPNESS, SHARPNESS)
  draw(brush)
  return canvas.toDataURL()
}

/** The drawing alone, without the empty pad around it. */
export function pictureOf(strokes: Stroke[]) {
  const { height, left, top, width } = sizeOf(strokes.flat())
  return paint(width + 2 * MARGIN, height + 2 * MARGIN, (brush) => {
    brush.translate(MARGIN - left, MARGIN - top)
    drawStrokes(brush, strokes)
  })
}

/** A name as if written by hand. */
export function pictureOfName(name: string) {
  const font = 'italic 40px "Snell Roundhand", "Segoe Script", "Brush Script MT", cursive'
  const ruler = document.createElement('canvas').getContext('2d')!
  ruler.font = font
  return paint(ruler.measureText(name).width + 24, 64, (brush) => {
    Object.assign(brush, { font, fillStyle: 'rgb(0, 0, 0)', textBaseline: 'middle' })
    brush.fillText(name, 12, 32)
  })
}
