import { loadPicture } from './loadPicture'

export async function drawDataToCanvas(
  context: CanvasRenderingContext2D, dataUrl: string, width: number, height: number,
) {
  context.drawImage(await loadPicture(dataUrl), 0, 0, width, height)
}
