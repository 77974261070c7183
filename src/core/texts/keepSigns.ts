/** What is no text with all that is in it, a comment, a declaration, or a tag with its attributes; else the "<" alone. */
const MARKUP = /<(?:(svg|math|script|style)\b.*?<\/\1\s*>|!--.*?-->|[!?][a-z[][^<>]*>|\/?([a-z][\w:-]*)(?=[\s/>])(?:"[^"]*"|'[^']*'|[^<>"'])*>)?/gis
/** The "&" of an address such as "join?id=5&region=us", where browsers would read "&reg" as "®". */
const QUERY = /&(?=[\w.-]+=)/g
/** They are no HTML by themselves, but browsers draw them, and what is in them may run. */
const FOREIGN = ['svg', 'math']

const isKnown = (name: string) => FOREIGN.includes(name) || (!/\W/.test(name) && !(document.createElement(name) instanceof HTMLUnknownElement))

/** In "Viral load <LOD" the "<" is a sign of the text. Browsers would take all behind it for a tag, and drop it. */
export function keepSigns(html: string) {
  // Records of other programs have tags of their own, which no browser knows but which are closed again.
  const isTag = (name: string) => isKnown(name) || html.toLowerCase().includes(`</${name}`)
  return html.replace(QUERY, '&amp;').replace(MARKUP, (found, _, name?: string) =>
    found === '<' || (name && !isTag(name.toLowerCase())) ? `&lt;${found.slice(1)}` : found)
}
