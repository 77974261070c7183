import { loadPicture } from './loadPicture'

/** Views from outside packages pass `_fileName`, which is unused. */
export async function drawDataToCanvas(
  context: CanvasRenderingContext2D, dataUrl: string, _fileName: string, width: number, height: number,
) {
  context.drawImage(await loadPicture(dataUrl), 0, 0, width, height)
}
