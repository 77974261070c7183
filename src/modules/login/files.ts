import type { Component } from 'vue'
import { LoginCtrl } from './LoginCtrl'
import Login from './login.vue'

const templates: Record<string, Component> = { 'modules/login/login': Login }
const controllers: Record<string, object> = { LoginCtrl: { LoginCtrl } }
const here = <File>(file: File | undefined) => file && (() => Promise.resolve(file))

/** The sign-in screen is bundled with the app, so it opens before the list of screens has loaded. */
export const signInFiles = {
  template: (path: string) => here(templates[path] && { default: templates[path] }),
  controller: (name: string) => here(controllers[name] as Record<string, unknown> | undefined),
}
