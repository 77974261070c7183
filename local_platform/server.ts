import type { IncomingMessage, ServerResponse } from 'node:http'
import { Platform, Whole } from './platform'
import type { Handlers, PlatformRequest, Reply } from './platform'

/** Pages outside the app, by path. A path that ends in "/" stands for all pages below it. */
export type Pages = Record<string, (address: URL, platform: Platform) => string | Whole>
type Area = Record<string, Handlers> & { pages?: Pages }

const areas = Object.values(import.meta.glob<Area>('./areas/*.ts', { eager: true }))
const answers = areas.flatMap(({ pages: _pages, ...rest }) => Object.values(rest)).filter((one) => typeof one === 'object')
/** Two areas may answer one endpoint, each for methods of its own. */
const handlers: Handlers = {}
for (const [key, methods] of answers.flatMap((area) => Object.entries(area))) handlers[key] = { ...handlers[key], ...methods }
export const platform = new Platform(handlers)
const pages: Pages = Object.assign({}, ...areas.map((area) => area.pages))

/** Fields by name; one that comes several times has the list of its values. */
function fieldsOf<T>(entries: Iterable<[string, T]>) {
  const fields: Record<string, T | T[]> = {}
  for (const [name, value] of entries) fields[name] = name in fields ? [fields[name]!, value].flat() as T[] : value
  return fields
}

async function read(request: IncomingMessage): Promise<Record<string, unknown>> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const bytes = Buffer.concat(chunks)
  const type = request.headers['content-type'] ?? ''
  if (type.includes('form')) {
    const form = await new Response(bytes, { headers: { 'Content-Type': type } }).formData()
    return fieldsOf([...form].map(([name, value]) => [name, typeof value === 'string' ? value : platform.upload(value)]))
  }
  const text = bytes.toString()
  try { return JSON.parse(text || '{}') as Record<string, unknown> } catch { return { text } }
}

function send(response: ServerResponse, { status, body, headers = {} }: Reply) {
  const isData = !headers['Content-Type']
  response.writeHead(status, { 'Content-Type': 'application/json', ...headers }).end(isData ? JSON.stringify(body) : body)
}

/** Outside pages send a referrer, as the real ones do, and aren't cached: their tokens are new each time. */
const PAGE = { 'Content-Type': 'text/html; charset=utf-8', 'Referrer-Policy': 'no-referrer-when-downgrade', 'Cache-Control': 'no-store' }

/** "answers", "reset" and "requests" exist only here, for tests and demonstrations. */
async function door(name: string, request: IncomingMessage): Promise<Reply> {
  if (name === 'answers') platform.answerWith(await read(request) as never)
  else if (name === 'reset') platform.reset()
  return { status: 200, body: name === 'requests' ? platform.requests : {} }
}

/** One bad request or handler must not end the server for everybody. */
export async function handle(request: IncomingMessage, response: ServerResponse, next: () => void) {
  try {
    const reply = await answer(request)
    if (!reply) next()
    // Drops the connection after the first byte. If it dropped earlier, the browser would retry by itself.
    else if (reply.status <= 0) response.write(' ', () => request.socket.destroy())
    else send(response, reply)
  } catch (error) {
    if (error instanceof URIError) return send(response, { status: 400, body: { detail: 'The address can not be read.' } })
    console.error(error)
    send(response, { status: 500, body: { detail: String(error) } })
  }
}

async function answer(request: IncomingMessage): Promise<Reply | undefined> {
  const url = new URL(`http://${request.headers.host}${request.url}`)
  const path = decodeURI(url.pathname.slice(1))
  if (path.startsWith('local-platform/')) return door(path.split('/')[1]!, request)

  const page = pages[path.replace(/\/$/, '')] ?? pages[path.replace(/\/.*/, '/')]
  if (page) {
    const shown = page(url, platform)
    return shown instanceof Whole ? shown : { status: 200, body: shown, headers: PAGE }
  }
  const upload = platform.uploads.get(url.pathname)
  if (upload) {
    return { status: 200, body: Buffer.from(await upload.arrayBuffer()), headers: { 'Content-Type': upload.type || 'application/octet-stream' } }
  }
  if (!platform.serves(path)) return
  return platform.handle({
    method: request.method!, path, query: fieldsOf(url.searchParams),
    headers: request.headers as PlatformRequest['headers'], body: await read(request),
  })
}
