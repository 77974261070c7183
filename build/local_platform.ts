import type { Connect, Plugin, PreviewServer, ViteDevServer } from 'vite'
import { runnerImport } from 'vite'

/** Serves the local platform beside the app, in the same process. */
export function localPlatform(): Plugin {
  const serve = async (server: ViteDevServer | PreviewServer) => {
    const { module } = await runnerImport<{ handle: Connect.NextHandleFunction }>('./local_platform/server.ts', {
      configFile: false, resolve: { alias: server.config.resolve.alias }, plugins: [],
    })
    server.middlewares.use(module.handle)
  }
  return { name: 'local-platform', configureServer: serve, configurePreviewServer: serve }
}
