import { gzipSync } from 'node:zlib'
import type { Plugin, Rolldown } from 'vite'

interface Modules { getModuleInfo(id: string): { importedIds: readonly string[] } | null }

/** What a module brings along, without what it fetches later. */
function broughtBy(id: string, modules: Modules, found = new Set<string>()) {
  if (found.has(id)) return found
  found.add(id)
  modules.getModuleInfo(id)?.importedIds.forEach((one) => broughtBy(one, modules, found))
  return found
}

/** All that a file brings along arrives as one: it compresses better, and sooner than many small ones. */
function together(name: string, file: string, priority: number): Rolldown.CodeSplittingGroup {
  const start = `${process.cwd()}/${file}`
  let brought: Set<string> | undefined
  return {
    debugName: name, priority,
    name(id, modules) {
      brought ??= broughtBy(start, modules)
      // The file itself waits for what others need, too, so it stands apart.
      return id !== start && brought.has(id) ? name : null
    },
  }
}

/** Sign-in first; then everything that all screens behind it need. */
export const arrivals = () => [together('orvia', 'src/main.ts', 2), together('areas', 'src/areas.ts', 1)]

const LIMITS = {
  /** Before the sign-in form can be used. */
  'First load': { entry: /\/src\/main\.ts$|\/index\.html$/, kB: 200, files: 5 },
  /** What every screen behind it needs. */
  'Behind sign-in': { entry: /\/src\/areas\.ts$/, kB: 250, files: 10 },
}

/** Prints how much compressed script arrives before members can do something, and fails above the limits. */
export function firstLoad(): Plugin {
  return {
    name: 'first-load',
    apply: 'build',
    writeBundle(_, bundle) {
      const counted = new Set<string>()
      for (const [what, { entry, kB, files }] of Object.entries(LIMITS)) {
        const needed: string[] = []
        const need = (file: string) => {
          const chunk = bundle[file]
          if (counted.has(file) || chunk?.type !== 'chunk') return
          counted.add(file)
          needed.push(chunk.code)
          chunk.imports.forEach(need)
        }
        for (const chunk of Object.values(bundle)) {
          if (chunk.type === 'chunk' && entry.test(chunk.facadeModuleId ?? '')) need(chunk.fileName)
        }
        const size = needed.reduce((sum, code) => sum + gzipSync(code, { level: 9 }).length, 0) / 1000
        const said = `${what}: ${size.toFixed(1)} kB of compressed script in ${needed.length} files (at most ${kB} kB in ${files})`
        if (size > kB || needed.length > files) this.error(said)
        console.log(said)
      }
    },
  }
}
