import type { PDFDocumentProxy } from 'pdfjs-dist'
import ReadingWorker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker'
import jbig2 from 'pdfjs-dist/wasm/jbig2.wasm?url'
import openjpeg from 'pdfjs-dist/wasm/openjpeg.wasm?url'
import qcms from 'pdfjs-dist/wasm/qcms_bg.wasm?url'

/** The same timeout as for other requests. */
const LONGEST_SILENCE = 60_000
const DECODERS: Record<string, string> = { 'jbig2.wasm': jbig2, 'openjpeg.wasm': openjpeg, 'qcms_bg.wasm': qcms }

/** Loads image decoders for scanned documents. */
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

/** Reads the document in a worker. `hearPart` runs for each part that arrives. */
export function openPdf(url: string, hearPart: () => void): OpenPdf {
  const port = new ReadingWorker()
  // If the worker fails to load, the renderer would wait forever.
  let giveUp!: (reason: unknown) => void
  const lost = new Promise<never>((_, reject) => { giveUp = reject })
  port.addEventListener('error', giveUp, { once: true })
  let silence: ReturnType<typeof setTimeout>
  const hear = () => {
    clearTimeout(silence)
    silence = setTimeout(giveUp, LONGEST_SILENCE, new Error('The document stays away.'))
  }
  hear()
  async function open() {
    const { getDocument, PDFWorker } = await import('pdfjs-dist/legacy/build/pdf.mjs')
    const task = getDocument({ url, worker: PDFWorker.create({ port }), BinaryDataFactory: Decoders })
    task.onProgress = () => {
      hear()
      hearPart()
    }
    return task.promise
  }
  return {
    document: Promise.race([open(), lost]).finally(() => clearTimeout(silence)),
    close() {
      clearTimeout(silence)
      port.terminate()
    },
  }
}
