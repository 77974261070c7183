/** Five stars for a rating, to the nearest half. */
export function starsOf(rating: number) {
  const halves = Math.min(Math.max(Math.round(2 * rating), 0), 10)
  const [full, half] = [Math.floor(halves / 2), halves % 2]
  return { full, half, empty: 5 - full - half }
}
