import type { Directive } from 'vue'

/** `v-scale-img="{ previewImageWidth, previewImageHeight }"` fits a picture into a frame of that size. */
export const vScaleImg: Directive<HTMLImageElement, { previewImageWidth: number, previewImageHeight: number }> =
  (image, { value: { previewImageWidth, previewImageHeight } }) => {
    const fit = () => {
      const isWider = image.naturalWidth / image.naturalHeight > previewImageWidth / previewImageHeight
      Object.assign(image.style, {
        width: `${previewImageWidth}px`, height: `${previewImageHeight}px`, objectFit: isWider ? 'fill' : 'cover',
      })
    }
    if (image.complete) fit()
    else image.addEventListener('load', fit, { once: true })
  }
