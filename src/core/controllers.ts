import type { Services } from './orvia'

export type Controller = (services: Services, inputs: never) => object | void
/** Every controller by name. The build adds the entries from the controllers' files. */
export interface Controllers {}
export type ControllerName = keyof Controllers
export type AnyController = ControllerName | Controller
