import { build, preview } from 'vite'
import { localPhone } from './plugin.ts'

// Builds the app for the phone and serves it with a phone drawn around it.
const port = process.env.PORT ||= '5174'
Object.assign(process.env, { ORVIA_IS_MOBILE: 'true', OUT_DIR: 'dist-phone' })

await build({ logLevel: 'warn' })
await preview({ logLevel: 'error', plugins: [localPhone()] })
const member = 'ada@sample.test with the password Str0ng!pass'
console.log(`The phone is at http://localhost:${port}/phone/ - sign in as ${member}`)
