/*
 * Collects the sample templates at build time, once as components and once as raw text, and
 * derives from the text the names and markup to show. Components of the kit whose name has no
 * markup are listed as unsampled.
 */
import type { Component } from 'vue'
import { markupIn } from './sources'
import { titleOf } from './titleOf'

const templates = import.meta.glob<Component>('./samples/*.vue', { eager: true, import: 'default' })
const sources = import.meta.glob<string>('./samples/*.vue', { eager: true, import: 'default', query: '?raw' })
/**
 * Not eager, unlike the two above: only the paths are used, so no component is loaded for it.
 */
const kit = import.meta.glob(['/src/shared/**/*.vue', '/src/views/directives/*.vue'])

const nameOf = (path: string) => path.split('/').pop()!.replace(/\.vue$/, '')

/**
 * Both records come from the same pattern and share their paths as keys, so the template is there
 * for each source.
 */
export const groups = Object.entries(sources).map(([path, source]) => ({
  title: titleOf(path), template: templates[path]!, names: [...markupIn(source).keys()],
}))
export const markup = new Map(Object.values(sources).flatMap((source) => [...markupIn(source)]))

/** Components without a sample: parts of others, dialogs, and the frame around every page. */
export const unsampled = Object.keys(kit)
  .map((path) => ({ name: nameOf(path).replace(/[_.]/g, '-'), path: path.slice(1) }))
  .filter(({ name }) => !markup.has(name))
