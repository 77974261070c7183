import type { OV_CONSTANTS } from './constants'
import type { BottomTabsKey } from './constants/bottom_tabs'
import type { Section } from '@/modules/kinfold/sectionPermissions'
import type { Controller } from './screens'

export type TemplateKey = keyof typeof OV_CONSTANTS.templateUrls
export type RouteParams = Record<string, unknown>

/** Where an address without a screen of its own leads; nothing, when it went somewhere itself. */
export type Redirect = (params: RouteParams) => { state: string, params?: RouteParams } | void

/** One screen that has an address. */
export interface RouteState {
  name: string
  /** Path, then "?" and the names of the query parameters. */
  url: string
  /** Absent or not yet built: the construction page shows. */
  template?: TemplateKey | ((params: RouteParams) => TemplateKey | Promise<TemplateKey>)
  /** Name of a screen controller, a small controller of its own, or a choice that depends on flags. */
  controller?: string | Controller | { choose: () => string }
  redirectTo?: Redirect
  /** Defaults. A parameter that is not in `url` travels only in memory. */
  params?: RouteParams
  /** False: a change of query parameters alone keeps the screen alive. */
  reloadOnSearch?: boolean
  /** Hand-over values that live as long as the app. */
  data?: Record<string, unknown>
  bottomTabKey?: BottomTabsKey | ((params: RouteParams) => BottomTabsKey)
  /** Section in which the acting member needs a right. */
  kinfoldSection?: Section | ((params: RouteParams) => Section | undefined)
  /** "all": reading rights are not enough. */
  permission?: 'all'
  /** Member permissions that must all be true. */
  memberPermissions?: string[]
  /** The page says itself that there is no such record; elsewhere a 404 opens the not-found page. */
  wordsNotFound?: boolean
  pageName?: string
  sectionName?: string
}
