import type { IncomingMessage, ServerResponse } from 'node:http'
import { Platform } from './platform'
import type { Handlers } from './platform'

const areas: Record<string, Record<string, Handlers>> = import.meta.glob('./areas/*.ts', { eager: true })
const platform = new Platform(Object.assign({}, ...Object.values(areas).flatMap((area) => Object.values(area))) as Handlers)

async function read(request: IncomingMessage): Promise<Record<string, unknown>> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const text = Buffer.concat(chunks).toString()
  try { return JSON.parse(text || '{}') as Record<string, unknown> } catch { return { text } }
}

function send(response: ServerResponse, status: number, body: unknown) {
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body))
}

/** These three exist only here: tests and demonstrations reach every branch through them. */
async function door(name: string, request: IncomingMessage, response: ServerResponse) {
  if (name === 'answers') platform.answerWith(await read(request) as never)
  else if (name === 'reset') platform.reset()
  send(response, 200, name === 'requests' ? platform.requests : {})
}

export async function handle(request: IncomingMessage, response: ServerResponse, next: () => void) {
  const url = new URL(request.url!, 'http://local')
  const path = decodeURI(url.pathname.slice(1))
  if (path.startsWith('local-platform/')) return door(path.split('/')[1]!, request, response)
  if (!path.startsWith('v1.1/')) return next()
  const { status, body } = await platform.handle({
    method: request.method!, path, query: Object.fromEntries(url.searchParams),
    headers: request.headers as Record<string, string | undefined>, body: await read(request),
  })
  // A request that gets no answer at all.
  if (status <= 0) return request.socket.destroy()
  send(response, status, body)
}
