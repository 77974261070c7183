import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { basename, join, sep } from 'node:path'

const pascal = (file: string) => basename(file, '.vue').replace(/(?:^|[_.-])(\w)/g, (_, letter: string) => letter.toUpperCase())
const filesIn = (folders: string[], ending: string) => folders.flatMap((folder) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith(ending))
    .map((file) => `/${join(folder, file).replaceAll(sep, '/')}`))

const read = () => new Map(filesIn(['src/shared', 'src/views/directives'], '.vue').map((file) => [pascal(file), file] as const).sort())

let lately: ReturnType<typeof read> | undefined

/** Kit components by the name that templates use: `floating_input.vue` is `<floating-input>`. */
export function kitComponents() {
  // Cache the list for a second: a build asks for hundreds of names at once, but the dev server has to find new components.
  if (!lately) setTimeout(() => { lately = undefined }, 1_000).unref()
  return lately ??= read()
}

/** Writes types for what is used by name alone: components, controllers, templates, and dialogs without a controller. */
export function writeKitTypes() {
  write('components', 'vue', 'GlobalComponents', [...kitComponents()].map(([name, file]) => [name, file, 'default']))
  write('controllers', '@/core/controllers', 'Controllers', filesIn(['src'], 'Ctrl.ts').map((file) => {
    const name = basename(file, '.ts')
    return [name, file, name]
  }).sort())
  const templates = filesIn(['src'], '.vue').sort()
  const byPath = (files: string[]) => files.map((file) => [`'${file.slice('/src/'.length, -'.vue'.length)}'`, file, 'default'])
  write('templates', '@/core/modal/modalService', 'Templates', byPath(templates))
  write('dialogs', '@/core/modal/modalService', 'Dialogs', byPath(templates.filter(isPlainDialog)))
}

/** Whether the dialog has no controller: the type of `vm` in its template tells. */
function isPlainDialog(file: string) {
  const source = readFileSync(`.${file}`, 'utf8')
  return source.includes('PlainModal') || file.endsWith('_modal.vue') && !/\bvm: \w+Ctrl\b/.test(source)
}

function write(types: string, module: string, record: string, entries: string[][]) {
  const lines = entries.map(([name, file, exported]) => `    ${name}: typeof import('.${file!.replace(/^\/src/, '')}')['${exported}']`)
  writeFileSync(`src/${types}.d.ts`, `// Written from the files at every start and check.
export {}

declare module '${module}' {
  export interface ${record} {
${lines.join('\n')}
  }
}
`)
}

if (process.argv[1]?.endsWith('kit.ts')) writeKitTypes()
