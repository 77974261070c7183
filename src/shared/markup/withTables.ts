import { withLines } from './withLines'

const isInColumns = (line: string) => /\t| {3}\S/.test(line)

/** Where words begin behind two blanks or more. */
const beginnings = (line: string) => [...line.matchAll(/(?:^|[^ ]) {2,}(?=\S)/g)].map((gap) => gap.index + gap[0].length)

/** The cells of a line whose columns begin at `starts`. Only one if a dose could belong to another column. */
function cellsAt(starts: number[], line: string) {
  // Letters differ in width where most people type, so a word beside the beginning of a column may belong to the next one.
  const isInPlace = beginnings(line).every((place) => starts.includes(place))
    && starts.every((start) => !/^.\S|^\S.\S/.test(line.slice(start - 2, start + 1)))
  return isInPlace ? [0, ...starts].map((start, column) => line.slice(start, starts[column])) : [line]
}

/** The table of lines whose columns are parted by tabs, or by blanks in the same places. Notes such as "with food" may stand between the rows. */
function tableOf(lines: string[]) {
  const hasTabs = lines.some((line) => line.includes('\t'))
  const isNote = (line: string) => hasTabs ? !isInColumns(line) : !/\d| {2}/.test(line)
  const starts = beginnings(lines[0]!)
  const all = lines.map((line) => isNote(line) ? [] : hasTabs ? line.split('\t') : cellsAt(starts, line))
  const rows = all.filter((cells) => cells.length)
  const used = all[0]!.flatMap((_, column) => rows.some((cells) => cells[column]?.trim()) ? column : [])
  // Two columns, as in addresses, read right without a table.
  if (used.length < 3 || rows.length < 2 || rows.some((cells) => cells.length !== all[0]!.length)) return undefined
  const drawn = all.map((cells, row) => cells.length
    ? used.map((column) => `<td>${cells[column]!.trim()}</td>`).join('') : `<td colspan="${used.length}">${lines[row]!.trim()}</td>`)
  return `<table><tr>${drawn.join('</tr><tr>')}</tr></table>`
}

/** Draws a table from the first to the last line in columns, if they make one. */
function withTable(part: string) {
  const lines = part.split('\n')
  const first = lines.findIndex(isInColumns), last = lines.findLastIndex(isInColumns)
  if (first === last) return undefined
  // Forms trim the end of a text, and with it the last tabs. So a last row that doesn't fit stays below the table.
  const table = tableOf(lines.slice(first, last + 1)) ?? tableOf(lines.slice(first, last))?.concat(`<p>${lines[last]}</p>`)
  return table && [...lines.slice(0, first), table, ...lines.slice(last + 1)].join('\n')
}

/** Where a table ends: at an empty line, unless rows with numbers follow. If that makes no table, at any empty line, and then at any line without columns. */
const ENDS = [/(\n *\n(?!(?=.*\d).*(?:\t| {3}\S)))/, /(\n *\n)/, /^((?!.*(?:\t| {3}\S)).*\n?)/m]

const draw = (text: string, [end, ...others] = ENDS): string =>
  end && isInColumns(text) ? text.split(end).map((part) => withTable(part) ?? draw(part, others)).join('') : text

/** Draws the columns of a plain text as tables. Browsers drop what parts them, so a dose for the night would stand below "Noon". */
export function withTables(text: string) {
  const shown = draw(text.replace(/\r\n/g, '\n'))
  return shown.includes('<table>') ? withLines(shown) : text
}
