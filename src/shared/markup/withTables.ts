import { withLines } from './withLines'

const IN_COLUMNS = /(?:\t|(?:^|[^ ]) {3,})\S/

/** Where words begin behind two blanks or more. */
const beginnings = (line: string) => [...line.matchAll(/(?:^|[^ ]) {2,}(?=\S)/g)].map((gap) => gap.index + gap[0].length)

/** The cells of lines whose columns are parted by tabs, or by blanks in the same places. None if a dose could belong to another column. */
function cellsOf(lines: string[]) {
  if (lines.some((line) => line.includes('\t'))) {
    const rows = lines.map((line) => line.split('\t'))
    return rows.every(({ length }) => length === rows[0]!.length) ? rows : []
  }
  const starts = beginnings(lines[0]!)
  // Letters differ in width where most people type, so a word beside the beginning of a column may belong to the next one.
  const isInPlace = (line: string) => beginnings(line).every((place) => starts.includes(place))
    && starts.every((start) => !/^.\S|^\S.\S/.test(line.slice(start - 2, start + 1)))
  return lines.every(isInPlace) ? lines.map((line) => [0, ...starts].map((start, column) => line.slice(start, starts[column]))) : []
}

function drawn(lines: string[]) {
  const all = lines.length > 1 ? cellsOf(lines) : []
  const rows = all.map((cells) => cells.filter((_, column) => all.some((row) => row[column]!.trim())))
  // Two columns, as in addresses, read right without a table.
  if (!rows.some((cells) => cells.length > 2)) return lines.join('\n')
  return `<table>${rows.map((cells) => `<tr>${cells.map((cell) => `<td>${cell.trim()}</td>`).join('')}</tr>`).join('')}</table>`
}

/** Draws the columns of a plain text as tables. Browsers drop the blanks between them, so a dose for the night would stand below "Noon". */
export function withTables(text: string) {
  const groups: string[][] = []
  let wasInColumns = false
  for (const line of text.split(/\r?\n/)) {
    const isInColumns = IN_COLUMNS.test(line)
    if (isInColumns && wasInColumns) groups.at(-1)!.push(line)
    else groups.push([line])
    wasInColumns = isInColumns
  }
  const shown = groups.map(drawn).join('\n')
  return shown.includes('<table>') ? withLines(shown) : text
}
