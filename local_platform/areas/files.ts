import { readFileSync } from 'node:fs'
import { drawPicture } from '../../build/pictures'
import { Whole } from '../platform'
import type { Pages } from '../server'

/** Documents and pictures are made from the name in their path, so that every sample has its own. */
export const documentAddress = (title: string) => `/documents/${encodeURIComponent(title)}.pdf`
export const pictureAddress = (title: string) => `/pictures/${encodeURIComponent(title)}.png`
/** A drawing of the icon. The app puts pictures from `images` on a round background. */
export const drawingAddress = (icon: string) => `images/drawing.svg?${icon}`
/** The icon with a background, for pictures as wide as the page. */
export const bannerAddress = (icon: string) => `/pictures/banner.svg?${icon}`
/** The icon with a background of a fixed aspect ratio, for pictures within a text. */
export const illustrationAddress = (icon: string) => `/pictures/illustration.svg?${icon}`

const titleOf = ({ pathname }: URL) => decodeURIComponent(pathname.split('/').at(-1)!).replace(/\.\w+$/, '')

function pdf(title: string) {
  const text = `BT /F1 24 Tf 72 700 Td (${title.replace(/[\\()]/g, '\\$&')}) Tj ET`
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>', '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 612 792] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
  ]
  let file = '%PDF-1.4\n'
  const starts = objects.map((object, index) => {
    const start = file.length
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
    return `${String(start).padStart(10, '0')} 00000 n \n`
  })
  return Buffer.from(`${file}xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${starts.join('')}trailer\n`
    + `<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`, 'latin1')
}

const inMarkup = (text: string) => text.replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)
const picture = (title: string) => `<svg xmlns="http://www.w3.org/2000/svg" width="856" height="540">
  <rect width="100%" height="100%" fill="#d7e9ec"/><circle cx="720" cy="120" r="220" fill="#bfdce1"/>
  <text x="48" y="290" font-family="system-ui, sans-serif" font-size="44" fill="#073c48">${inMarkup(title)}</text>
</svg>`

/** The icon is small and at the upper right, as cards have their text below it. `frame` can fix the aspect ratio. */
const banner = (icon: string, frame = '') => `<svg xmlns="http://www.w3.org/2000/svg" ${frame} style="clip-path: inset(0 round 14px)">
  <rect width="100%" height="100%" fill="#e1f1f3"/>
  <svg x="100%" overflow="visible">
    <g fill="#b5dbe2"><circle cx="-76" cy="56" r="230" opacity=".22"/><circle cx="-76" cy="56" r="140" opacity=".22"/><circle cx="-76" cy="56" r="48"/></g>
    <svg x="-105" y="27" width="58" height="58">${drawPicture(icon)}</svg>
  </svg>
</svg>`
/** Only letters and dashes are kept: the icon's name becomes a file path. */
const drawn = (draw: (icon: string) => string) => ({ search }: URL) =>
  new Whole(draw(search.replace(/[^a-z-]/g, '')), 200, { 'Content-Type': 'image/svg+xml' })

export const pages: Pages = {
  'images/drawing.svg': drawn(drawPicture),
  'pictures/banner.svg': drawn(banner),
  'pictures/illustration.svg': drawn((icon) => banner(icon, 'viewBox="0 0 350 150"')),
  'documents/': (address) => new Whole(pdf(titleOf(address)), 200, { 'Content-Type': 'application/pdf' }),
  'pictures/': (address) => new Whole(picture(titleOf(address)), 200, { 'Content-Type': 'image/svg+xml' }),
  'films/': () => new Whole(readFileSync('local_platform/films/sunrise.webm'), 200, { 'Content-Type': 'video/webm' }),
}
