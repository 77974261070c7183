import type { Component } from 'vue'

const templates: Record<string, () => Promise<{ default: Component }>> = {
  'modules/login/login': () => import('./login.vue'),
}
const controllers: Record<string, () => Promise<Record<string, unknown>>> = {
  LoginCtrl: () => import('./LoginCtrl'),
}

/** The first screen must not wait for the list of all others. */
export const signInFiles = {
  template: (path: string) => templates[path],
  controller: (name: string) => controllers[name],
}
