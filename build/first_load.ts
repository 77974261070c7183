import { gzipSync } from 'node:zlib'
import type { Plugin } from 'vite'

const LIMIT = 200_000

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
        if (chunk.isEntry || /\/login\/login(\.vue|\/)|LoginCtrl/.test(chunk.facadeModuleId ?? '')) need(chunk.fileName)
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
