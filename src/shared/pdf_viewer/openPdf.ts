import type { PDFDocumentProxy } from 'pdfjs-dist'
import ReadingWorker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker'
import jbig2 from 'pdfjs-dist/wasm/jbig2.wasm?url'
import openjpeg from 'pdfjs-dist/wasm/openjpeg.wasm?url'
import qcms from 'pdfjs-dist/wasm/qcms_bg.wasm?url'

const DECODERS: Record<string, string> = { 'jbig2.wasm': jbig2, 'openjpeg.wasm': openjpeg, 'qcms_bg.wasm': qcms }

/** Scanned documents need them. */
class Decoders {
  async fetch({ filename }: { filename: string }) {
    const address = DECODERS[filename]
    if (!address) throw new Error(`There is no ${filename}.`)
    return new Uint8Array(await (await fetch(address)).arrayBuffer())
  }
}

interface OpenPdf {
  /** Rejects when the document can't be read. */
  document: Promise<PDFDocumentProxy>
  close(): void
}

/** A worker reads the document. It starts while the renderer is still on its way. */
export function openPdf(url: string): OpenPdf {
  const port = new ReadingWorker()
  // The renderer would wait for a worker that never came.
  const lost = new Promise<never>((_, reject) => port.addEventListener('error', reject, { once: true }))
  async function open() {
    const { getDocument, PDFWorker } = await import('pdfjs-dist/legacy/build/pdf.mjs')
    return getDocument({ url, worker: PDFWorker.create({ port }), BinaryDataFactory: Decoders }).promise
  }
  return { document: Promise.race([open(), lost]), close: () => port.terminate() }
}
