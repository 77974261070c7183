/** Fits the signature pad to its size and the screen's resolution, which clears it. */
export function resizeCanvas() {
  const canvas = [...document.querySelectorAll('canvas')].find((one) => one.offsetWidth && one.offsetHeight)
  if (!canvas) return
  const ratio = Math.max(window.devicePixelRatio, 1)
  canvas.width = canvas.offsetWidth * ratio
  canvas.height = canvas.offsetHeight * ratio
  canvas.getContext('2d')!.scale(ratio, ratio)
}
