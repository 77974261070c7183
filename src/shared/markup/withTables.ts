import { withLines } from './withLines'

/** A part of an address, behind which its line may break. A long address would push the next columns off a phone's screen. */
const ADDRESS_PART = /[a-z]{3}[/@.](?=[a-z]{3})/gi

/** Whether tabs or blanks part a line into columns. Blanks that only set it in do not. */
const isRow = (line = '') => /\t|\S {3}|\w {2}.*\w {2}/.test(line.trimEnd())

/** Where words begin behind two blanks or more. */
const beginnings = (line: string) => [...line.matchAll(/(?:^|[^ ]) {2,}(?=\S)/g)].map((gap) => gap.index + gap[0].length)

/** The cells of a row, parted by tabs, or by blanks in the same places as in the `first` one. None if a dose could belong to another column. */
function cellsOf(row: string, first: string) {
  const cells = row.split('\t')
  if (first.includes('\t')) return cells.length === first.split('\t').length ? cells : []
  const starts = beginnings(first)
  // Letters differ in width where most people type, so a word beside the beginning of a column may belong to the next one.
  const isInPlace = cells.length === 1 && beginnings(row).every((place) => starts.includes(place))
    && starts.every((start) => !/^.\S|^\S.\S/.test(row.slice(start - 2, start + 1)))
  return isInPlace ? [0, ...starts].map((start, column) => row.slice(start, starts[column])) : []
}

/** Draws the rows that `lines` begin with as a table, with what stands between them, up to one that is parted in another way. */
function tableOf(lines: string[]) {
  const first = lines[0]!, parts: string[][] = []
  // Two columns, as in postal addresses, read right without a table.
  if (cellsOf(first, first).length < 3) return undefined
  let end = 0
  for (const line of lines) {
    // Names of two narrow columns may have no more than two blanks between them.
    const isParted = isRow(line) || (!first.includes('\t') && /\w {2}/.test(line.trimEnd()))
    // Notes may be set in, but so are rows without a first cell.
    const cells = isParted || line.startsWith('   ') ? cellsOf(line, first) : []
    if (!cells.length && isParted) break
    parts.push(cells)
    if (cells.length) end = parts.length
  }
  const rows = parts.slice(0, end), next = (lines[end] ?? '').trimEnd().split('\t')
  // Tabs that lead beyond the last name, or two between names, were typed by hand, up to a place that only their author saw.
  // Spreadsheets also write two, for an empty cell, but then some lines end with a tab.
  if (next.length > parts[0]!.length || (/\t\t\S/.test(first) && !rows.some((cells) => cells.at(-1) === ''))) return undefined
  const used = parts[0]!.flatMap((_, column) => rows.some((cells) => cells[column]?.trim()) ? column : [])
  if (used.length < 3 || rows.filter(({ length }) => length).length < 2) return undefined
  const shown = rows.map((cells, place) => cells.length
    ? used.map((column) => `<td>${cells[column]!.trim().replace(ADDRESS_PART, '$&<wbr>')}</td>`).join('') : `<td colspan="${used.length}"><p data-note>${lines[place]!.trim() || '<br>'}</p></td>`)
  // A row right below that doesn't fit in gets a paragraph, so it stands apart.
  return { end, table: `<table><tr>${shown.join('</tr><tr>')}</tr></table>${isRow(lines[end]) ? '<p>' : ''}` }
}

/**
 * Draws the columns of a plain text as tables, as browsers drop what parts them: a dose for the night would stand below "Noon".
 * Rows that are parted alike stood below each other for whoever wrote them, so they share a table, whatever is between them.
 */
export function withTables(text: string) {
  const lines = text.split(/<br ?\/?>(?: *\r?\n)?|\r?\n/i), shown: string[] = []
  for (let at = 0; at < lines.length;) {
    // Rows right below others would lack the names of their columns, so no table begins with them.
    const drawn = isRow(lines[at]) && !isRow(lines[at - 1]) ? tableOf(lines.slice(at)) : undefined
    shown.push(drawn?.table ?? lines[at]!)
    at += drawn?.end ?? 1
  }
  return shown.some((line) => line.startsWith('<table>')) ? withLines(shown.join('\n')) : text
}
