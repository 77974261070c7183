/**
 * Matches a comment, a declaration, a tag with its attributes, or a whole
 * element without text, like a script. Any other "<" matches alone.
 */
const MARKUP = /<(?:(svg|math|script|style)\b.*?<\/\1\s*>|!--.*?-->|[!?][a-z[][^<>]*>|\/?([a-z][\w:-]*)(?=[\s/>])(?:"[^"]*"|'[^']*'|[^<>"'])*>)?/gis
/** The "&" before a query parameter: browsers would read "&region=us" as "®ion=us". */
const QUERY = /&(?=[\w.-]+=)/g
const CLOSING = /<\/[a-z][\w:-]*/g
/** SVG and MathML are no HTML elements, but browsers draw them, and scripts in them may run. */
const FOREIGN = ['svg', 'math']

/** Words that are also names of tags. Taken for a tag without an end, the one in "Dear <title> Lee" would hide all that follows. */
const WORD = /^<(audio|details|math|meter|progress|select|template|title|video)\b[^=]*>$/i

const isKnown = (name: string) => FOREIGN.includes(name) || (!/\W/.test(name) && !(document.createElement(name) instanceof HTMLUnknownElement))

/** Escapes a "<" that belongs to the text, as in "Viral load <LOD". Browsers would drop everything after it as a tag. */
export function keepSigns(html: string) {
  // Records of other systems have tags that no browser knows. They count as tags if they are closed.
  const closed = new Set(html.toLowerCase().match(CLOSING))
  const isTag = (found: string, name: string) => closed.has(`</${name}`) || (isKnown(name) && !WORD.test(found))
  return html.replace(QUERY, '&amp;').replace(MARKUP, (found, _, name?: string) =>
    found === '<' || (name && !isTag(found, name.toLowerCase())) ? `&lt;${found.slice(1)}` : found)
}
