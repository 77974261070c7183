/*
 * Publishes the build's edition to modules and on `window`, and picks values by its portal name.
 */
import { edition } from '@edition'
import type { Edition } from '@/themes/edition'

declare global {
  interface Window { THEME_CONSTANTS: Edition }
}

/** The client edition that this build serves. */
export const THEME_CONSTANTS: Readonly<Edition> = edition
window.THEME_CONSTANTS = edition

export const isVelmont = () => THEME_CONSTANTS.APP_PORTAL === 'velmont'

/**
 * An entry of false, 0 or '' counts; only null or undefined falls back.
 */
export const forEdition = <Value>(table: { default: Value, [edition: string]: Value }, edition: string = THEME_CONSTANTS.APP_PORTAL): Value =>
  table[edition] ?? table.default
