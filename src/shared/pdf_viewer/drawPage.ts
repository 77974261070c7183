import type { PDFPageProxy } from 'pdfjs-dist'

/** Phones leave a larger canvas empty. */
const MOST_PIXELS = 16_000_000

/** As sharp as the screen is, or as the phone's memory allows. */
export function drawPage(page: PDFPageProxy, scale: number) {
  const { width, height } = page.getViewport({ scale })
  const density = Math.min(window.devicePixelRatio, Math.sqrt(MOST_PIXELS / (width * height)))
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(width * density)
  canvas.height = Math.floor(height * density)
  return { canvas, task: page.render({ canvas, viewport: page.getViewport({ scale: scale * density }) }) }
}

/** The words of a page, for those who can't see the canvas. */
export async function textOf(page: PDFPageProxy) {
  const { items } = await page.getTextContent()
  return items.map((item) => 'str' in item ? item.str + (item.hasEOL ? '\n' : '') : '').join('')
}
