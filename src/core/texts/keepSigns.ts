/** What is no text with all that is in it, a comment, a declaration, or a tag with its attributes; else the "<" alone. */
const MARKUP = /<(?:(svg|math|script|style)\b.*?<\/\1\s*>|!--.*?-->|[!?][a-z[][^<>]*>|\/?([a-z][a-z\d]*)(?=[\s/>])(?:"[^"]*"|'[^']*'|[^<>"'])*>)?/gis
/** They are no HTML by themselves, but browsers draw them, and what is in them may run. */
const FOREIGN = ['svg', 'math']

const isTag = (name: string) => FOREIGN.includes(name.toLowerCase()) || !(document.createElement(name) instanceof HTMLUnknownElement)

/** In "Viral load <LOD" the "<" is a sign of the text. Browsers would take all behind it for a tag, and drop it. */
export const keepSigns = (html: string) => html.replace(MARKUP, (found, _, name?: string) =>
  found === '<' || (name && !isTag(name)) ? `&lt;${found.slice(1)}` : found)
