import { resolve } from 'node:path'
import { gzipSync } from 'node:zlib'
import { normalizePath } from 'vite'
import type { Plugin, Rolldown } from 'vite'

/** The bundler's id for the module in `file`. */
const at = (file: string) => normalizePath(resolve(file))

interface Modules { getModuleInfo(id: string): { importedIds: readonly string[] } | null }

/** All modules that a module imports statically, directly or through others. */
function broughtBy(id: string, modules: Modules, found = new Set<string>()) {
  if (found.has(id)) return found
  found.add(id)
  modules.getModuleInfo(id)?.importedIds.forEach((one) => broughtBy(one, modules, found))
  return found
}

/** Puts the static imports of `file` into one chunk, which compresses better and arrives sooner than many small ones. */
function together(name: string, file: string, priority: number): Rolldown.CodeSplittingGroup {
  const start = at(file)
  let brought: Set<string> | undefined
  return {
    debugName: name, priority,
    name(id, modules) {
      brought ??= broughtBy(start, modules)
      // The entry file itself stays out: it imports other chunks, and this one would have to wait for them.
      return id !== start && brought.has(id) ? name : null
    },
  }
}

/** One chunk for sign-in, one for what all screens behind it need. */
export const arrivals = () => [together('orvia', 'src/main.ts', 2), together('areas', 'src/areas.ts', 1)]

const LIMITS = {
  /** What has to arrive before the sign-in form works. */
  'First load': { entry: /\/src\/main\.ts$|\/index\.html$/, kB: 155, files: 5 },
  'Behind sign-in': { entry: /\/src\/areas\.ts$/, kB: 280, files: 10 },
}

/** Prints the compressed size of each load, and fails the build if one is above its limits. */
export function firstLoad(): Plugin {
  return {
    name: 'first-load',
    apply: 'build',
    /** A single import of the complete constants would pull all of them into the first load, so it fails the build. */
    buildEnd(error) {
      if (error) return
      const first = broughtBy(at('src/main.ts'), this)
      const early = this.getModuleInfo(at('src/core/constants/index.ts'))!.importers.filter((id) => first.has(id))
      if (early.length) this.error(`Before sign-in, constants come from src/core/constants/first.ts. These take them all: ${early.join(', ')}`)
    },
    writeBundle(_, bundle) {
      const counted = new Set<string>()
      for (const [what, { entry, kB, files }] of Object.entries(LIMITS)) {
        const needed: Rolldown.OutputChunk[] = []
        const styles: Rolldown.OutputAsset[] = []
        const need = (name: string) => {
          const file = bundle[name]
          if (!file || counted.has(name)) return
          counted.add(name)
          if (file.type === 'asset') return styles.push(file)
          needed.push(file)
          for (const one of [...file.imports, ...file.viteMetadata?.importedCss ?? []]) need(one)
        }
        for (const file of Object.values(bundle)) {
          if (file.type === 'chunk' && entry.test(file.facadeModuleId ?? '')) need(file.fileName)
        }
        const all = [...needed.map(({ code }) => code), ...styles.map(({ source }) => source)]
        const size = all.reduce((sum, source) => sum + gzipSync(source, { level: 9 }).length, 0) / 1000
        const said = `${what}: ${size.toFixed(1)} kB of compressed script and style in ${all.length} files (at most ${kB} kB in ${files})`
        if (size > kB || all.length > files) this.error(`${said}. Load what only some need by "import()" where they need it, or raise the limit for what all need.`)
        console.log(said)
      }
    },
  }
}
