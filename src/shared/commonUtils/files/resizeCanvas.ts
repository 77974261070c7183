/** Gives the page's signature pad as many pixels as the screen shows there. It is empty afterwards. */
export function resizeCanvas() {
  const canvas = [...document.querySelectorAll('canvas')].find((one) => one.offsetWidth && one.offsetHeight)
  if (!canvas) return
  const ratio = Math.max(window.devicePixelRatio, 1)
  canvas.width = canvas.offsetWidth * ratio
  canvas.height = canvas.offsetHeight * ratio
  canvas.getContext('2d')!.scale(ratio, ratio)
}
