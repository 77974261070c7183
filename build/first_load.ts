import { gzipSync } from 'node:zlib'
import type { Plugin, Rolldown } from 'vite'

const LIMIT = 200_000

interface Modules { getModuleInfo(id: string): { importedIds: readonly string[] } | null }

/** What a module brings along, without what it fetches later. */
function broughtBy(id: string, modules: Modules, found = new Set<string>()) {
  if (found.has(id)) return found
  found.add(id)
  modules.getModuleInfo(id)?.importedIds.forEach((one) => broughtBy(one, modules, found))
  return found
}

const PARTS = {
  orvia: ['src/main.ts'],
  sign_in: ['src/modules/login/LoginCtrl.ts', 'src/modules/login/login.vue'],
}

/** What comes before sign-in, in two files: they compress better, and arrive sooner than many small ones. */
export function firstChunks(): Rolldown.CodeSplittingGroup {
  const parts = new Map<string, string>()
  // It waits for parts that need the others, so it stands apart from them.
  const start = `${process.cwd()}/src/main.ts`
  return {
    debugName: 'before sign-in',
    name: (id, modules) => {
      if (!parts.size) {
        for (const [name, entries] of Object.entries(PARTS)) {
          for (const entry of entries) {
            for (const one of broughtBy(`${process.cwd()}/${entry}`, modules)) if (!parts.has(one)) parts.set(one, name)
          }
        }
      }
      return id === start ? null : parts.get(id) ?? null
    },
  }
}

/** Prints how much compressed script comes before the sign-in form can be used, and fails above the limit. */
export function firstLoad(): Plugin {
  return {
    name: 'first-load',
    apply: 'build',
    writeBundle(_, bundle) {
      const needed = new Set<string>()
      const need = (file: string) => {
        const chunk = bundle[file]
        if (needed.has(file) || chunk?.type !== 'chunk') return
        needed.add(file)
        chunk.imports.forEach(need)
      }
      for (const chunk of Object.values(bundle)) {
        if (chunk.type !== 'chunk') continue
        // The sign-in screen's own files are fetched at once.
        if (chunk.isEntry || /\/login\/login(\.vue|\/)|\/LoginCtrl/.test(chunk.facadeModuleId ?? '')) need(chunk.fileName)
      }
      const size = [...needed].reduce((sum, file) => {
        const chunk = bundle[file]!
        return sum + (chunk.type === 'chunk' ? gzipSync(chunk.code, { level: 9 }).length : 0)
      }, 0)
      const said = `First load: ${(size / 1000).toFixed(1)} kB of compressed script (at most ${LIMIT / 1000} kB)`
      if (size > LIMIT) this.error(said)
      console.log(said)
    },
  }
}
