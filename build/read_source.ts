import { runnerImport } from 'vite'
import type { Edition } from '../src/themes/edition.ts'

/** Imports a file of `src` that needs no browser. */
export const readSource = async <Exports>(file: string) =>
  (await runnerImport<Exports>(`./src/${file}`, { configFile: false, logLevel: 'error' })).module

let edition: Promise<{ edition: Edition }> | undefined
export const readEdition = async () =>
  (await (edition ??= readSource(`themes/${process.env.VITE_EDITION}/index.ts`))).edition
