import type { PDFDocumentProxy } from 'pdfjs-dist'
import ReadingWorker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?worker'
import jbig2 from 'pdfjs-dist/wasm/jbig2.wasm?url'
import openjpeg from 'pdfjs-dist/wasm/openjpeg.wasm?url'
import qcms from 'pdfjs-dist/wasm/qcms_bg.wasm?url'

/** As long as for any other answer. */
const LONGEST_SILENCE = 60_000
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

/** A worker reads the document. It starts while the renderer is still on its way. `hearPart` is told of each part that arrives. */
export function openPdf(url: string, hearPart: () => void): OpenPdf {
  const port = new ReadingWorker()
  // The renderer would wait for a worker that never came.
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
