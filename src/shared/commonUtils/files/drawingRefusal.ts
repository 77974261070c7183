import { translate } from '@/core/texts/texts'

const COLOR = [64, 128, 192, 255]
/** The largest difference in a color that isn't noise: some browsers change colors a little. */
const SHADE = 32

/** The browser returned noise instead of the drawing. The message is for the member. */
export class DrawingRefused extends Error {}

/**
 * Returns a message that asks the member to allow drawings if this
 * browser returns noise instead, as a protection against fingerprinting.
 */
export function drawingRefusal(): string | undefined {
  const brush = document.createElement('canvas').getContext('2d')!
  brush.fillStyle = `rgb(${COLOR.slice(0, 3).join()})`
  brush.fillRect(0, 0, 8, 1)
  const isNoise = brush.getImageData(0, 0, 8, 1).data.some((value, index) => Math.abs(value - COLOR[index % 4]!) > SHADE)
  if (isNoise) return translate('Your browser is blocking pictures and signatures on this page. To allow them, click the icon next to the web address, then try again.')
}
