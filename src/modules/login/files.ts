import type { Component } from 'vue'
import { LoginCtrl } from './LoginCtrl'
import Login from './login.vue'

const templates: Record<string, Component> = { 'modules/login/login': Login }
const controllers: Record<string, object> = { LoginCtrl: { LoginCtrl } }
const here = <File>(file: File | undefined) => file && (() => Promise.resolve(file))

/** The first screen comes with the app and waits for no list of all others. */
export const signInFiles = {
  template: (path: string) => here(templates[path] && { default: templates[path] }),
  controller: (name: string) => here(controllers[name] as Record<string, unknown> | undefined),
}
