const issued = new Set<string>()

const below = (limit: number) => Math.floor(Math.random() * limit)

/** A form control's id, made of its label. Unique while the page lives. */
export function generateUniqueId(length = 10, text = 'default-id'): string {
  const limit = Math.max(length, 1)
  // Short labels have few ids of their own, so the last number grows until a free one is found.
  for (let last = 10; ; last *= 2) {
    const start = text.slice(0, 1 + below(limit)).replace(/\s/g, '-')
    const id = `${below(limit)}-${start}-${below(last)}`
    if (!issued.has(id)) {
      issued.add(id)
      return id
    }
  }
}
