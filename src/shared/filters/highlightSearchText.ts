/*
 * Escapes a text and wraps each match of a search term in a highlight span, for use as a filter in
 * views.
 */
import { Orvia } from '@/core/orvia'
import { searchable } from '@/core/texts/contains'
import { markup, Markup } from '@/core/texts/markup'

export function highlightSearchText(text?: string | null, term?: string): Markup {
  if (!text || !term) return markup`${text}`
  // Matches are found in `within` but cut from `text`, which works only while `searchable` keeps
  // each sign's place.
  const [within, wanted] = [searchable(text), searchable(term)]
  let [html, end] = ['', 0]
  for (let at = within.indexOf(wanted); at >= 0; at = within.indexOf(wanted, end)) {
    html += markup`${text.slice(end, at)}<span class="highlight-text">${text.slice(at, at + wanted.length)}</span>`
    // The next search starts behind this match, so matches don't overlap: "aa" is marked once in
    // "aaa".
    end = at + wanted.length
  }
  return new Markup(html + markup`${text.slice(end)}`)
}

declare module '@/core/orvia' { interface Filters { highlightSearchText: typeof highlightSearchText } }
Orvia.filter('highlightSearchText', highlightSearchText)
