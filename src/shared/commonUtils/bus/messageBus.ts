import { captureException } from '../errors/captureException'

type Handler = (data: unknown) => void

const handlers = new Map<string, Set<Handler>>()

/** Calls the handler with all data published under the topic. Views from outside packages receive the app's messages this way. */
export function subscribe(topic: string, handler: Handler) {
  handlers.set(topic, (handlers.get(topic) ?? new Set()).add(handler))
}

export function unsubscribe(topic: string, handler: Handler) {
  handlers.get(topic)?.delete(handler)
}

export function publish(topic: string, data?: unknown) {
  for (const handle of [...(handlers.get(topic) ?? [])]) {
    // An error in one handler must stop neither the others nor the publisher.
    try { handle(data) } catch (error) { captureException(error) }
  }
}
