// Installs the packages when they are missing or older than the lock file says.
import { spawnSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'

const installed = 'node_modules/.package-lock.json'
// Where NODE_ENV is "production", npm leaves out what builds the app.
const current = existsSync('node_modules/vite') && existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs
if (!current) {
  console.log('Installing packages ...')
  const { status } = spawnSync('npm', ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel', 'error'], {
    stdio: 'inherit', shell: process.platform === 'win32',
  })
  process.exit(status ?? 1)
}
