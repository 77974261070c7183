/**
 * Writes a PDF with the given number of pages by hand, each page holding a heading and 40 numbered
 * lines. The objects are built first, then joined while their offsets are noted for the
 * cross-reference table.
 */
export function samplePdf(pages: number): string {
  const words = 'Your results and what they mean for you. '.repeat(2)
  const lines = Array.from({ length: 40 }, (_, line) => `(${words}${line + 1}) Tj T*`).join(' ')
  const contentOf = (page: number) => `BT /F1 12 Tf 16 TL 56 760 Td (Page ${page} of ${pages}) Tj T* ${lines} ET`
  // Objects 1 to 3 are catalog, page tree and font. Each page then takes two numbers: the first 4
  // and 5, the second 6 and 7.
  const kids = Array.from({ length: pages }, (_, page) => `${4 + page * 2} 0 R`)
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages} /Kids [${kids.join(' ')}] /MediaBox [0 0 612 792] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    ...kids.flatMap((_, page) => {
      const content = contentOf(page + 1)
      return [
        `<< /Type /Page /Parent 2 0 R /Resources << /Font << /F1 3 0 R >> >> /Contents ${5 + page * 2} 0 R >>`,
        `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
      ]
    }),
  ]
  let file = '%PDF-1.4\n'
  const places = objects.map((object, index) => {
    // String length serves as byte offset only while all the text is ASCII.
    const place = file.length
    file += `${index + 1} 0 obj\n${object}\nendobj\n`
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  return `${file}xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`
    + `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`
}

/**
 * The blob stays in memory until the caller revokes the address.
 */
export const pdfAddress = (pages: number) =>
  URL.createObjectURL(new Blob([samplePdf(pages)], { type: 'application/pdf' }))
