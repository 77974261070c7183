/** A link back into the app. The phone app closes its in-app browser once that opens `onPhone`. */
export interface WayBack { text: string, to: string, onPhone?: string }

const inMarkup = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** A page of an insurer, portal or partner. It is served from the app's own origin, since the local phone can't read URLs of others. */
export function outsidePage(title: string, ways: WayBack[] = [], content = '') {
  const links = ways.map(({ text, to, onPhone }) => {
    const address = to.replace(/^https?:\/\/[^/]+/, '')
    return `<a href="${inMarkup(address)}" data-phone="${inMarkup(onPhone ?? address.replace(/^\/(?=[#?])/, '/back-to-app'))}">${inMarkup(text)}</a>`
  })
  return `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${inMarkup(title)}</title>
<style>body { max-width: 36rem; margin: 3rem auto; padding: 0 1.5rem; font: 1.125rem/1.5 system-ui } a, button { display: block; margin: 1rem 0 }</style>
<h1>${inMarkup(title)}</h1>${content}${links.join('\n')}
<script>if (self !== top) for (const link of document.links) link.href = link.dataset.phone</script>`
}
