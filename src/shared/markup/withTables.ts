import { withLines } from './withLines'

const IN_COLUMNS = /(?:\t| {3,})\S/
/** Longer lines are no rows of a table. */
const LONGEST = 200
const PLACES = [...Array(LONGEST).keys()]

/** The cells of lines whose columns are parted by tabs, or by blanks in the same places. */
function cellsOf(lines: string[]) {
  if (lines.some((line) => line.includes('\t'))) {
    const rows = lines.map((line) => line.split('\t'))
    // With fewer tabs in one line than in another, nobody can tell which column a dose belongs to.
    if (rows.some(({ length }) => length !== rows[0]!.length)) return []
    return rows.map((cells) => cells.filter((_, column) => rows.some((row) => row[column]?.trim())))
  }
  const isBlank = (place: number) => lines.every((line) => (line[place] ?? ' ') === ' ')
  const starts = PLACES.filter((place) => !isBlank(place) && isBlank(place - 1) && isBlank(place - 2))
  return lines.map((line) => starts.map((start, column) => line.slice(start, starts[column + 1])))
}

function drawn(lines: string[]) {
  const rows = lines.length > 1 ? cellsOf(lines) : []
  if (!rows.some((cells) => cells.length > 1)) return lines.join('\n')
  return `<table>${rows.map((cells) => `<tr>${cells.map((cell) => `<td>${cell.trim()}</td>`).join('')}</tr>`).join('')}</table>`
}

/** Draws the columns of a plain text as tables. Browsers drop the blanks between them, so a dose for the night would stand below "Noon". */
export function withTables(text: string) {
  const groups: string[][] = []
  let wasInColumns = false
  for (const line of text.split(/\r?\n/)) {
    const isInColumns = IN_COLUMNS.test(line) && line.length < LONGEST
    if (isInColumns && wasInColumns) groups.at(-1)!.push(line)
    else groups.push([line])
    wasInColumns = isInColumns
  }
  const shown = groups.map(drawn).join('\n')
  return shown.includes('<table>') ? withLines(shown) : text
}
