import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { contentPolicy } from './build/content_policy.ts'
import { editionPages } from './build/edition_pages.ts'
import { elementBehaviours } from './build/element_behaviours.ts'
import { environmentRecord } from './build/environment.ts'
import { arrivals, firstLoad } from './build/first_load.ts'
import { icons } from './build/icons.ts'
import { kitComponents, writeKitTypes } from './build/kit.ts'
import { localPlatform } from './build/local_platform.ts'
import { pictures } from './build/pictures.ts'
import { settingsAhead } from './build/settings_ahead.ts'

/**
 * Resolves against this file's own folder, so the working directory doesn't matter.
 */
const at = (path: string) => fileURLToPath(new URL(path, import.meta.url))
/**
 * With || an empty EDITION also falls back to the default, which ?? would not do.
 */
const edition = process.env.EDITION || 'orvia'
// Stops at once with a clear message; otherwise the alias below would fail later as an unresolved
// import.
if (!existsSync(at(`src/themes/${edition}/index.ts`))) throw new Error(`There is no edition "${edition}" in src/themes.`)

// `%VITE_EDITION%` in the HTML pages names the folder of the icon.
process.env.VITE_EDITION = edition
// Runs each time this config is loaded, for tests as well as builds.
writeKitTypes()

/**
 * An unset, empty or non-numeric PORT gives 5173, since Number() then yields NaN or 0. With
 * strictPort a taken port is an error, not a silent move to the next one.
 */
export default defineConfig({
  resolve: { alias: { '@edition': at(`src/themes/${edition}/index.ts`), '@': at('src') } },
  plugins: [
    vue({ features: { optionsAPI: false }, template: { compilerOptions: { nodeTransforms: [elementBehaviours] } } }),
    components({
      dirs: [], dts: false,
      resolvers: [(name) => { const from = kitComponents().get(name); return from ? { from } : undefined }],
    }),
    environmentRecord(), icons(), pictures(), localPlatform(), editionPages(), settingsAhead(), contentPolicy(), firstLoad(),
  ],
  cacheDir: process.env.CACHE_DIR,
  server: { port: Number(process.env.PORT) || 5173, strictPort: true },
  preview: { port: Number(process.env.PORT) || 5173, strictPort: true },
  build: {
    target: ['es2022', 'safari16'], outDir: process.env.OUT_DIR || 'dist', chunkSizeWarningLimit: 1_500,
    // Most packages' licences require their texts to be shipped with the code.
    license: { fileName: 'licenses.md' },
    rolldownOptions: {
      input: ['index.html', 'high-volume-requests-error.html', 'browser-not-supported.html'],
      output: { codeSplitting: { groups: arrivals() } },
    },
  },
  test: {
    environment: 'happy-dom', testTimeout: 20_000, include: ['{src,local_platform,local_phone,build}/**/*.test.ts'],
    setupFiles: ['build/no_network.ts'],
    // Output of passing tests would hide that of failing ones.
    silent: 'passed-only',
    // Newer versions of Node have their own storage, which would hide the test browser's.
    execArgv: process.allowedNodeEnvironmentFlags.has('--experimental-webstorage') ? ['--no-experimental-webstorage'] : [],
  },
})
