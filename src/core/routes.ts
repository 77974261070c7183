import type { OV_CONSTANTS } from './constants'
import type { BottomTabsKey } from './constants/bottom_tabs'
import type { AnyController } from './controllers'
import type { Section } from './guard/sectionPermissions'

export type TemplateKey = keyof typeof OV_CONSTANTS.templateUrls
export type RouteParams = Record<string, unknown>

/** Returns the page that a redirecting address leads to, or nothing if it has opened something itself. */
export type Redirect = ((params: RouteParams) => { state: string, params?: RouteParams } | void) & {
  /** The page's name, if it is known beforehand. */
  leadsTo?: string
}

export interface RouteState {
  name: string
  /** Path, then "?" and the names of the query parameters. */
  url: string
  /** If it is absent or not yet built, the construction page shows. */
  template?: TemplateKey | ((params: RouteParams) => TemplateKey | Promise<TemplateKey>)
  /** Name of a screen controller, or a small controller itself. */
  controller?: AnyController
  redirectTo?: Redirect
  /** Defaults. A parameter that is not in `url` travels only in memory. */
  params?: RouteParams
  /** False: a change of query parameters alone keeps the screen alive. */
  reloadOnSearch?: boolean
  /** Values for the controller, kept as long as the app runs. */
  data?: Record<string, unknown>
  bottomTabKey?: BottomTabsKey | ((params: RouteParams) => BottomTabsKey)
  /** Section in which the acting member needs a right; of several, one is enough. */
  kinfoldSection?: Section | readonly Section[] | ((params: RouteParams) => Section | undefined)
  /** "all": reading rights are not enough. */
  permission?: 'all'
  /** Member permissions that must all be true. */
  memberPermissions?: readonly string[]
  /** The page says itself that there is no such record; elsewhere a 404 opens the not-found page. */
  wordsNotFound?: boolean
  /** Title of a view from an outside package. All others are in `PAGE_TITLES`. */
  title?: string
  pageName?: string
  sectionName?: string
}

/** The types of `src/routes`: a link to an unknown page, or with unknown parameters, is an error. */
export interface AppRoutes {}

/** "{level:int}" and "{level}" stand for "level". */
type NameIn<Part extends string> = Part extends `{${infer Name}:${string}}` ? Name : Part extends `{${infer Name}}` ? Name : Part
type InQuery<Query extends string> = Query extends `${infer One}&${infer More}` ? NameIn<One> | InQuery<More> : NameIn<Query>
type InPath<Path extends string> = Path extends `${infer Part}/${infer More}`
  ? (Part extends `{${string}}` ? NameIn<Part> : Part extends `:${infer Name}` ? Name : never) | InPath<More> : never
type InUrl<Url extends string> = Url extends `${infer Path}?${infer Query}` ? InPath<Path> | InQuery<Query> : InPath<Url>

type Route = AppRoutes['all'][number]
type ParamOf<One> = One extends { url: infer Url extends string }
  ? InUrl<Url> | (One extends { params: infer Handed } ? keyof Handed : never) : never
export type PageName = Route['name']
/** The parameters of a page, from its address and in memory. */
export type PageParams<Name extends PageName> = { [Param in ParamOf<Extract<Route, { name: Name }>>]?: unknown }
