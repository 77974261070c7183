import type { Component } from 'vue'

const templates = import.meta.glob<{ default: Component }>(['./modules/**/*.vue', './views/**/*.vue', './shared/**/*.vue'])
const controllers = import.meta.glob<Record<string, unknown>>(['./**/*Ctrl.ts', '!./**/*.test.ts'])
const byName = Object.fromEntries(Object.entries(controllers).map(([path, load]) => [path.split('/').pop()!.slice(0, -3), load]))

/** Finds screens and dialogs by the names that the route table and their openers use. */
export const files = {
  template: (path: string) => templates[`./${path}.vue`],
  controller: (name: string) => byName[name],
}
