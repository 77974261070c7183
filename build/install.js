// Installs the packages when they are missing or older than the lock file says.
import { spawnSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'

const installed = 'node_modules/.package-lock.json'
// With NODE_ENV=production npm skips the dev dependencies, so look for Vite as well.
const current = existsSync('node_modules/vite') && existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs
if (!current) {
  console.log('Installing packages ...')
  const { status } = spawnSync('npm', ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel', 'error'], {
    stdio: 'inherit', shell: process.platform === 'win32',
  })
  process.exit(status ?? 1)
}
