import { defineComponent, h, markRaw } from 'vue'
import type { Component } from 'vue'
import { loading } from '@/core/loading/loading'
import TryAgain from './try_again.vue'

/** A component whose file is loaded on first use. If that fails, its place says so and offers to try again. */
export function late<T extends Component>(load: () => Promise<T>): T {
  let arrived: T | undefined
  const fetch = async () => arrived = markRaw(await load())

  return defineComponent({
    inheritAttrs: false,
    setup(_, { attrs, slots }) {
      const file = arrived ? undefined : loading(fetch)
      return () => {
        if (file?.error) return h(TryAgain, { onAgain: () => { void file.load() } })
        const shown = arrived ?? file?.data
        return shown && h(shown as Component, attrs, slots)
      }
    },
  }) as unknown as T
}
