import type Cropper from 'cropperjs'

/** Resolves once the picture can be cropped. With `NaN` for a ratio the frame takes any shape. */
export async function createCropper(picture: HTMLImageElement, aspectRatio: number): Promise<Cropper> {
  const [{ default: Widget }] = await Promise.all([import('cropperjs'), import('cropperjs/dist/cropper.css')])
  return new Promise((resolve) => {
    const cropper: Cropper = new Widget(picture, {
      aspectRatio, viewMode: 1, autoCropArea: 1, background: false,
      dragMode: 'none', zoomOnTouch: false, zoomOnWheel: false,
      // After the window is resized, a restored frame can end up with no size, so don't restore it.
      restore: false,
      // Browsers turn photographs upright themselves, so the cropper doesn't have to.
      checkOrientation: false,
      ready() {
        // The cropper's alt texts are English, so screen readers skip them.
        picture.nextElementSibling!.setAttribute('aria-hidden', 'true')
        resolve(cropper)
      },
    })
  })
}

/** Rotates the picture and fits it to the container, as members can't move or zoom it. Resets the frame. */
export function turn(cropper: Cropper, degrees: number, aspectRatio: number) {
  cropper.clear()
  cropper.rotate(degrees)
  const { width, height } = cropper.getContainerData()
  const { naturalWidth, naturalHeight } = cropper.getCanvasData()
  const scale = Math.min(width / naturalWidth, height / naturalHeight)
  cropper.zoomTo(scale)
  cropper.moveTo((width - naturalWidth * scale) / 2, (height - naturalHeight * scale) / 2)
  cropper.setAspectRatio(aspectRatio)
  cropper.crop()
}

const STEP = 10
const MOVES: Record<string, { left?: number, top?: number, width?: number }> = {
  ArrowLeft: { left: -STEP }, ArrowRight: { left: STEP }, ArrowUp: { top: -STEP }, ArrowDown: { top: STEP },
  '+': { width: STEP }, '-': { width: -STEP },
}

/** Moves the frame with the arrow keys and resizes it with + and -, like dragging does. */
export function moveWithKeys(cropper: Cropper, event: KeyboardEvent) {
  const move = MOVES[event.key]
  if (!move) return
  event.preventDefault()
  const box = cropper.getCropBoxData()
  const { left = 0, top = 0, width = 0 } = move
  cropper.setCropBoxData({
    left: box.left + left - width / 2, top: box.top + top - width / 2,
    width: box.width + width, height: box.height + width * box.height / box.width,
  })
}
