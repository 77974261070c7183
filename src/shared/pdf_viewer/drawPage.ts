import type { PDFPageProxy } from 'pdfjs-dist'

/** Phones leave a larger canvas empty. */
const MOST_PIXELS = 16_000_000

/** Draws a page as sharp as the screen or the phone's memory allows. */
export function drawPage(page: PDFPageProxy, scale: number) {
  const { width, height } = page.getViewport({ scale })
  const density = Math.min(window.devicePixelRatio, Math.sqrt(MOST_PIXELS / (width * height)))
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(width * density)
  canvas.height = Math.floor(height * density)
  return { canvas, task: page.render({ canvas, viewport: page.getViewport({ scale: scale * density }) }) }
}

type Words = Awaited<ReturnType<PDFPageProxy['getTextContent']>>

/** The text of a page, for screen readers. `getTextContent` would iterate over the stream, which Safari can't. */
export async function textOf(page: PDFPageProxy) {
  const words: ReadableStreamDefaultReader<Words> = page.streamTextContent().getReader()
  let text = ''
  for (let part = await words.read(); !part.done; part = await words.read()) {
    for (const item of part.value.items) if ('str' in item) text += item.str + (item.hasEOL ? '\n' : '')
  }
  return text
}
