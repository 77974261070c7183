import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

/** The browser named by CHROME_PATH, else the first on the PATH. */
export function findChromium() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return process.env.CHROME_PATH || folders.flatMap((folder) => NAMES.map((name) => join(folder, name))).find(existsSync)
}

function install() {
  console.log('Installing Chromium ...')
  const run = (...args: string[]) => spawnSync('apt-get', args, { stdio: ['ignore', 'ignore', 'inherit'] }).status === 0
  return run('update') && run('install', '-y', '--no-install-recommends', 'chromium')
}

/** Makes sure of a browser before the journeys begin. */
export default function setup() {
  if (findChromium()) return
  const isDebianRoot = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')
  if (!isDebianRoot || !install() || !findChromium()) {
    throw new Error('The journeys need Chromium or Chrome: install it, or name it in CHROME_PATH.')
  }
}
