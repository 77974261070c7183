import { withLines } from './withLines'

const isInColumns = (line: string) => /\t| {3}\S/.test(line)

/** Where words begin behind two blanks or more. */
const beginnings = (line: string) => [...line.matchAll(/(?:^|[^ ]) {2,}(?=\S)/g)].map((gap) => gap.index + gap[0].length)

/** The cells of a row, parted by tabs, or by blanks in the same places as in the `first` one. Only one if a dose could belong to another column. */
function cellsOf(row: string, first: string) {
  if (first.includes('\t')) return row.split('\t')
  const starts = beginnings(first)
  // Letters differ in width where most people type, so a word beside the beginning of a column may belong to the next one.
  const isInPlace = !row.includes('\t') && beginnings(row).every((place) => starts.includes(place))
    && starts.every((start) => !/^.\S|^\S.\S/.test(row.slice(start - 2, start + 1)))
  return isInPlace ? [0, ...starts].map((start, column) => row.slice(start, starts[column])) : [row]
}

/** Draws rows with as many cells each as a table. Notes such as "with food" may stand between them. */
function drawn(lines: string[]) {
  const all = lines.map((line) => isInColumns(line) ? cellsOf(line, lines[0]!) : [])
  const rows = all.filter((cells) => cells.length)
  const used = (rows[0] ?? []).flatMap((_, column) => rows.some((cells) => cells[column]?.trim()) ? column : [])
  // Two columns, as in addresses, read right without a table.
  if (used.length < 3 || rows.length < 2 || rows.some((cells) => cells.length !== rows[0]!.length)) return undefined
  const shown = all.map((cells, place) => cells.length
    ? used.map((column) => `<td>${cells[column]!.trim()}</td>`).join('') : `<td colspan="${used.length}">${lines[place]!.trim()}</td>`)
  return `<table><tr>${shown.join('</tr><tr>')}</tr></table>`
}

/** Whether a row goes on with the table above the lines `between` them. */
function goesOn([first]: string[], between: string[], row: string) {
  if (!first) return false
  const [names, cells] = [first, row].map((line) => cellsOf(line, first).map((cell) => cell.trim())) as [string[], string[]]
  // A second row that begins with "Drug" names the columns anew.
  if (names[0] && names[0] === cells[0] && !/\d/.test(first)) return false
  if (!between.length) return true
  // Below a note, a row of different words may name other columns, such as other times of day.
  const isNamed = !/\d/.test(row) && new Set(['', ...cells.slice(1)]).size === cells.length
  const isNote = (line: string) => first.includes('\t') || !/\d| {2}/.test(line)
  // An empty line ends the table, unless its next row stands right below.
  return cells.length === names.length && !isNamed && between.every(isNote) && between.slice(0, -1).every((line) => line.trim())
}

/** Forms trim the end of a text, and with it the last tabs. So a last row that doesn't fit stays below the table. */
function asTable(lines: string[]) {
  const table = drawn(lines)
  const cut = table ? undefined : drawn(lines.slice(0, -1))
  return cut ? `${cut}<p>${lines.at(-1)}</p>` : table ?? lines.join('\n')
}

/** Draws the columns of a plain text as tables. Browsers drop what parts them, so a dose for the night would stand below "Noon". */
export function withTables(text: string) {
  const parts: { table: string[], below: string[] }[] = [{ table: [], below: [] }]
  for (const line of text.split(/\r?\n/)) {
    const { below, table } = parts.at(-1)!
    if (isInColumns(line) && goesOn(table, below, line)) table.push(...below.splice(0), line)
    // A title with tabs behind it, as spreadsheets copy it, begins no table.
    else if (isInColumns(line.trimEnd())) parts.push({ table: [line], below: [] })
    else below.push(line)
  }
  const shown = parts.flatMap(({ below, table }) => [...table.length ? [asTable(table)] : [], ...below]).join('\n')
  return shown.includes('<table>') ? withLines(shown) : text
}
