/*
 * Answers the `map-tiles/` page with one fixed SVG drawing of land and streets; the handler takes
 * no arguments, so every tile looks the same.
 */
import { Whole } from '../platform'
import type { Pages } from '../server'

const GROUND = `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256">
  <path fill="#e6eeee" d="M0 0h256v256H0z"/><path fill="#cfe6d4" d="M146 18h92v74h-92z"/>
  <path stroke="#fff" stroke-width="10" d="M0 128h256M128 0v256"/><path stroke="#fff" stroke-width="5" d="M0 4h256M4 0v256M0 192h128"/>
</svg>`

export const pages: Pages = { 'map-tiles/': () => new Whole(GROUND, 200, { 'Content-Type': 'image/svg+xml' }) }
