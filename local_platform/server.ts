import type { IncomingMessage, ServerResponse } from 'node:http'
import { Platform } from './platform'
import type { Handlers } from './platform'

/** A page that the app is sent to, by its path: the address it was opened with, and who plays the platform. */
export type Pages = Record<string, (address: URL, platform: Platform) => string>
type Area = Record<string, Handlers> & { pages?: Pages }

const areas = Object.values(import.meta.glob<Area>('./areas/*.ts', { eager: true }))
const handlers = areas.flatMap(({ pages: _pages, ...rest }) => Object.values(rest))
const platform = new Platform(Object.assign({}, ...handlers) as Handlers)
const pages: Pages = Object.assign({}, ...areas.map((area) => area.pages))

async function read(request: IncomingMessage): Promise<Record<string, unknown>> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const text = Buffer.concat(chunks).toString()
  try { return JSON.parse(text || '{}') as Record<string, unknown> } catch { return { text } }
}

function send(response: ServerResponse, status: number, body: unknown) {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body))
}

/** Outside pages that lead back into the app. They tell it where the member comes from, as the real ones do. */
function showPage(html: string, response: ServerResponse) {
  response.writeHead(200, {
    'Content-Type': 'text/html; charset=utf-8', 'Referrer-Policy': 'no-referrer-when-downgrade',
  }).end(html)
}

/** These three exist only here: tests and demonstrations reach every branch through them. */
async function door(name: string, request: IncomingMessage, response: ServerResponse) {
  if (name === 'answers') platform.answerWith(await read(request) as never)
  else if (name === 'reset') platform.reset()
  send(response, 200, name === 'requests' ? platform.requests : {})
}

/** One bad request or handler must not end the server for everybody. */
export async function handle(request: IncomingMessage, response: ServerResponse, next: () => void) {
  try {
    await answer(request, response, next)
  } catch (error) {
    if (error instanceof URIError) return send(response, 400, { detail: 'The address can not be read.' })
    console.error(error)
    send(response, 500, { detail: String(error) })
  }
}

async function answer(request: IncomingMessage, response: ServerResponse, next: () => void) {
  const url = new URL(request.url!, `http://${request.headers.host}`)
  const path = decodeURI(url.pathname.slice(1))
  if (path.startsWith('local-platform/')) return door(path.split('/')[1]!, request, response)
  const page = pages[path.replace(/\/$/, '')]
  if (page) return showPage(page(url, platform), response)
  if (!path.startsWith('v1.1/')) return next()
  const { status, body } = await platform.handle({
    method: request.method!, path, query: Object.fromEntries(url.searchParams),
    headers: request.headers as Record<string, string | undefined>, body: await read(request),
  })
  // A request that gets no answer at all.
  if (status <= 0) return request.socket.destroy()
  send(response, status, body)
}
