import { readFileSync } from 'node:fs'
import { extname, join } from 'node:path'
import vue from '@vitejs/plugin-vue'
import { build } from 'vite'
import type { Plugin, Rolldown } from 'vite'

const TYPES: Record<string, string> = {
  '.html': 'text/html', '.js': 'text/javascript', '.css': 'text/css', '.woff2': 'font/woff2',
}
const SHELL = '<script type="module" src="/phone/shell.js"></script>'

/** The phone's page and the shell script, built, by URL path. */
async function phoneFiles() {
  const { output } = await build({
    configFile: false, root: 'local_phone', base: '/phone/', logLevel: 'warn', plugins: [vue()],
    build: {
      write: false, target: 'es2022',
      rolldownOptions: {
        input: ['local_phone/index.html', 'local_phone/shell.ts'], output: { entryFileNames: '[name].js' },
      },
    },
  }) as Rolldown.RolldownOutput
  return new Map(output.map((file) => [`/phone/${file.fileName}`, file.type === 'chunk' ? file.code : file.source]))
}

/** Serves the phone beside a phone build. The build itself stays as it is, so it also runs in a real shell. */
export function localPhone(): Plugin {
  return {
    name: 'local-phone',
    async configurePreviewServer({ config, middlewares }) {
      const files = await phoneFiles()
      middlewares.use((request, response, next) => {
        const path = request.url!.replace(/\?.*/, '').replace(/\/$/, '/index.html')
        const file = path === '/index.html'
          // Module scripts run in order, so the shell is there before the app.
          ? readFileSync(join(config.build.outDir, path), 'utf8').replace('<head>', `<head>${SHELL}`)
          : files.get(path)
        if (file === undefined) return next()
        response.setHeader('Content-Type', TYPES[extname(path)] ?? 'application/octet-stream')
        response.end(file)
      })
    },
  }
}
