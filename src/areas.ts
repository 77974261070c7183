import type { Component } from 'vue'
import { datesAreReady } from './core/texts/moment'
import './shared/commonUtils/later'

export { installIdleSignOut } from './modules/login/idle/installIdleSignOut'
export { default as PageFrame } from './page_frame.vue'
export { standsWithMenu } from './shared/menu/standsWithMenu'

// Everything that sign-in does without: the services of all areas, and where their screens and dialogs lie.
import.meta.glob([
  './{core,shared,modules,views}/**/*{Service,Factory,Utils}.ts', './shared/filters/*.ts', '!./**/*.test.ts',
], { eager: true })

const templates = import.meta.glob<{ default: Component }>('./{modules,views,shared}/**/*.vue')
const controllers = import.meta.glob<Record<string, unknown>>('./{core,modules,shared,views}/**/*Ctrl.ts')
const byName = Object.fromEntries(Object.entries(controllers).map(([path, load]) => [path.split('/').pop()!.slice(0, -3), load]))

await datesAreReady

/** Finds them by the names that the route table and their openers use. */
export const template = (path: string) => templates[`./${path}.vue`]
export const controller = (name: string) => byName[name]
