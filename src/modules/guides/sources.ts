/** Takes away the indentation that all lines share. */
function unindent(text: string) {
  const lines = text.replace(/^\s*\n|\s+$/g, '').split('\n')
  const indent = Math.min(...lines.filter(Boolean).map((line) => line.search(/\S/)))
  return lines.map((line) => line.slice(indent)).join('\n')
}

/** The markup of each `<gallery-sample name="…">`: its first element, which shows the least that is needed. */
export function markupIn(template: string) {
  const samples = template.matchAll(/<gallery-sample name="([\w-]+)"[^>]*>\n([^]*?)\n\s*<\/gallery-sample>/g)
  return new Map([...samples].map(([, name, content]) => {
    const markup = unindent(content!)
    const [first] = /^<([\w-]+)(?:.*(?:\/>|<\/\1>)$|[^]*?^(?:\/>|<\/\1>)$)/m.exec(markup) ?? [markup]
    return [name!, first]
  }))
}

/** The call in each entry of a record such as `'Name': () => call(),`. */
export function callsIn(script: string) {
  const entries = script.matchAll(/^ {2}'(.+?)': \(\) => ?([^]*?),?\n(?= {2}'|\})/gm)
  return new Map([...entries].map(([, name, call]) => [name!.replace(/\\/g, ''), unindent(`  ${call}`)]))
}
