/** What a card says. Cards are 616 by 389, as in the wallet. */
interface Face {
  title: string
  /** In the upper right corner. */
  kind?: string
  /**
   * Stacked from y 126 in steps of 82, so the labels sit at 126, 208 and 290. The value of a third
   * line lands at 325, within the row of facts that begins at 312, so a card with facts has room
   * for two lines.
   */
  lines: [label: string, value: string][]
  /** Side by side at the lower edge. */
  facts?: [label: string, value: string][]
}

/**
 * The discs are centred at y 400, below the card's lower edge at 389, so less than half of them
 * shows.
 */
const sun = `<g fill="#fff"><circle cx="560" cy="400" r="262" opacity=".05"/><circle cx="560" cy="400" r="190" opacity=".08"/></g>
  <circle cx="560" cy="400" r="118" fill="#fcb35f"/>`
const waves = `<path fill="#dcebf7" d="M0 300c120-40 230 30 350-26S520 150 616 168v221H0z"/>
  <path fill="#b9d6ee" d="M0 330c140-30 240 14 380-20s170-70 236-60v139H0z"/>`
const portrait = `<path fill="#23402f" d="M0 0h616v84H0z"/><path fill="#cfe0cc" d="M430 116h150v180H430z"/>
  <g fill="#7fa088"><circle cx="505" cy="188" r="36"/><path d="M440 296c0-44 29-66 65-66s65 22 65 66z"/></g>`
/**
 * `title` is kept apart from `ink` because the heading of `state` stands on the dark band of
 * `portrait`, which has the same green as the ink.
 */
const looks = {
  plan: { ground: '#073c48', art: sun, ink: '#fff', label: '#c9dde1', title: '#fff' },
  dental: { ground: '#fff', art: waves, ink: '#1b3a5c', label: '#1b3a5c', title: '#1b3a5c' },
  state: { ground: '#eaf2e8', art: portrait, ink: '#23402f', label: '#46624f', title: '#fff' },
}

export function cardFace(look: keyof typeof looks, { facts = [], kind = '', lines, title }: Face) {
  const { art, ground, ink, label: faint, title: headInk } = looks[look]
  // The value's baseline is `size + 5` below the label's: a line at 126 has its value at 161, a
  // fact at 312 has it at 339.
  const pair = ([label, value]: [string, string], x: number, y: number, size: number) =>
    `<text x="${x}" y="${y}" font-size="18" fill="${faint}">${label}</text>
  <text x="${x}" y="${y + size + 5}" font-size="${size}" font-weight="700" fill="${ink}">${value}</text>`
  return `<svg xmlns="http://www.w3.org/2000/svg" width="616" height="389" viewBox="0 0 616 389" font-family="system-ui, sans-serif">
  <path fill="${ground}" d="M0 0h616v389H0z"/>${art}
  <g fill="${headInk}" font-weight="700"><text x="36" y="60" font-size="32">${title}</text>
  <text x="580" y="58" font-size="22" text-anchor="end">${kind}</text></g>
  ${lines.map((line, place) => pair(line, 36, 126 + 82 * place, 30)).join('\n  ')}
  ${facts.map((fact, place) => pair(fact, 36 + 130 * place, 312, 22)).join('\n  ')}
</svg>`
}

/**
 * Without the encoding, the first `#` of a colour would end the data and begin a URL fragment.
 */
export const cardPhoto = (...face: Parameters<typeof cardFace>) => `data:image/svg+xml,${encodeURIComponent(cardFace(...face))}`
