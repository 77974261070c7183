import type { AddressInfo } from 'node:net'
import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import { normalizePath, runnerImport } from 'vite'

/** Serves the local platform beside the app, in the same process. */
export function localPlatform(): Plugin {
  const serve = async (server: ViteDevServer | PreviewServer) => {
    server.httpServer?.once('listening', () => {
      const { port } = server.httpServer!.address() as AddressInfo
      if (server.config.logLevel !== 'error') {
        console.log(`Orvia is at http://localhost:${port} - sign in as ada@sample.test with the password Str0ng!pass`)
      }
    })
    const { module } = await runnerImport<{ handle: Connect.NextHandleFunction }>('./local_platform/server.ts', {
      configFile: false, resolve: { alias: server.config.resolve.alias }, plugins: [],
    })
    server.middlewares.use(module.handle)
  }
  return {
    name: 'local-platform', configurePreviewServer: serve,
    configureServer(server) {
      const folder = `${server.config.root}/local_platform/`
      // In unit tests there is no `httpServer`, and nothing to restart.
      if (server.httpServer) server.watcher.on('all', (_, file) => { if (normalizePath(file).startsWith(folder)) void server.restart() })
      return serve(server)
    },
  }
}
