import { Orvia } from '../orvia'
import { supportAddress, translate } from './texts'
import type { TextValues } from './texts'

/** Markup that the app's own code has built. Any other text counts as plain wherever both are possible. */
export class Markup {
  constructor(readonly html: string) {}
  toString() { return this.html }
}

const SIGNS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', '\'': '&#39;' }
const escaped = (value: unknown) => value instanceof Markup
  ? value.html : String(value ?? '').replace(/[&<>"']/g, (sign) => SIGNS[sign]!)

/** `` markup`<a href="${address}">` ``: values in the template are escaped, unless they are `Markup`. */
export const markup = (parts: TemplateStringsArray, ...values: unknown[]) =>
  new Markup(String.raw({ raw: parts }, ...values.map(escaped)))

const reload = markup`<a href="" id="refresh" data-action="reload">`
const end = markup`</a>`

/** Start of a link that opens the chat: the screen handles its `action`. While the chat is off it opens an e-mail. */
export const supportLink = (action: string) => Orvia.rootScope.liveChatDisabled
  ? markup`<a href="mailto:${supportAddress()}">` : markup`<a href="" data-action="${action}">`

/** Values for usual placeholders: a link that reloads the screen, and the support address. */
function usualValues(): TextValues {
  const address = supportAddress()
  const email = markup`<a href="mailto:${address}">${address}</a>`
  return {
    aTag: reload, aTagEnd: end, linkStart: reload, linkEnd: end, startAnchor: reload, endAnchor: end,
    email, emailLink: email,
  }
}

/**
 * A translated text with links or bold parts in it, for `<safe-markup>`. Plain values are escaped.
 * Removes the blank that many texts have at the end of a link, if a full stop or the like follows.
 */
export const translateMarkup = (text: string, values: TextValues = {}) =>
  new Markup(translate(text, Object.fromEntries(
    Object.entries({ ...usualValues(), ...values }).map(([name, value]) => [name, escaped(value)])))
    .replace(/ +(<\/a>)(?=[.,:;?!])/g, '$1'))
