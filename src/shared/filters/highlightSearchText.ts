import { Orvia } from '@/core/orvia'
import { markup, Markup } from '@/core/texts/markup'

/** The text with each occurrence of the term standing out. */
export function highlightSearchText(text?: string | null, term?: string): Markup {
  if (!text || !term) return markup`${text}`
  const pattern = new RegExp(`(${term.replace(/[.*+?^${}()|[\]\\]/g, '\\$&').replace(/['’]/g, '[\'’]')})`, 'gi')
  // Split at a group, every second piece is an occurrence.
  return new Markup(text.split(pattern)
    .map((piece, index) => index % 2 ? markup`<span class="highlight-text">${piece}</span>` : markup`${piece}`)
    .join(''))
}

declare module '@/core/orvia' { interface Filters { highlightSearchText: typeof highlightSearchText } }
Orvia.filter('highlightSearchText', highlightSearchText)
