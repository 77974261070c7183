import { readdirSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'

const FOLDERS = ['src/shared', 'src/views/directives']
const TYPES = 'src/components.d.ts'
const pascal = (file: string) => basename(file, '.vue').replace(/(?:^|[_.-])(\w)/g, (_, letter: string) => letter.toUpperCase())

const read = () => new Map(FOLDERS.flatMap((folder) => readdirSync(folder, { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.vue'))
  .map((file): [string, string] => [pascal(file), `/${join(folder, file)}`])).sort())

let lately: ReturnType<typeof read> | undefined

/** Kit components by the name that templates use: `floating_input.vue` is `<floating-input>`. */
export function kitComponents() {
  // A build asks for hundreds of names at once; a new component must still be found while the server runs.
  if (!lately) setTimeout(() => { lately = undefined }, 1_000).unref()
  return lately ??= read()
}

/** Lets the type check know them in every template. */
export function writeKitTypes() {
  const lines = [...kitComponents()].map(([name, file]) =>
    `    ${name}: typeof import('.${file.replace(/^\/src/, '')}')['default']`)
  writeFileSync(TYPES, `// Written from the kit's files at every start and check.
export {}

declare module 'vue' {
  export interface GlobalComponents {
${lines.join('\n')}
  }
}
`)
}

if (process.argv[1]?.endsWith('kit.ts')) writeKitTypes()
