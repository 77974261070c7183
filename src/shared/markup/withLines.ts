import { BLOCKS } from '@/core/texts/plainText'

const BLOCK = new RegExp(`(</?(?:${BLOCKS.join('|')})\\b[^<>]*>)`, 'i')
const TAG_OR_LINE = /<\/?[a-z][^<>]*>|\r?\n/gi

/** Marks the line breaks of a text in which typed lines stand beside pasted tags. Within a tag, and around BLOCKS, they mean nothing. */
export function withLines(text: string) {
  if (!/<\/?[a-z]/i.test(text)) return text
  return text.split(BLOCK).map((part, index) => index % 2
    ? part : part.trimEnd().replace(/^\s*\n/, '').replace(TAG_OR_LINE, (found) => found.startsWith('<') ? found : '<br>')).join('')
}
