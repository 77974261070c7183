import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'
import { signs, things } from '../src/shared/icons/icons.ts'

const assets = 'node_modules/@phosphor-icons/core/assets'
const names: Record<string, string> = { ...signs, ...things }

const shapes = (file: string) => readFileSync(join(assets, file), 'utf8').match(/<(path|circle|ellipse|rect|polygon|line|polyline)[^>]*>/g)!
const address = (drawing: string[]) => {
  const svg = `<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 256 256'>${drawing.join('')}</svg>`
  return `url("data:image/svg+xml,${svg.replace(/"/g, "'").replace(/[<>#]/g, encodeURIComponent)}")`
}

/** The two-tone drawing marks the inside of a thing with a fifth of the strength. */
export const inside = (file: string) => shapes(`duotone/${file}-duotone.svg`)
  .filter((shape) => shape.includes('opacity="0.2"')).map((shape) => shape.replace(' opacity="0.2"', ''))
export const fine = (file: string) => shapes(`light/${file}-light.svg`)

function rule(name: string) {
  const file = names[name]!
  const outline = `--outline: ${address(shapes(`regular/${file}.svg`))};`
  const picture = name in things ? ` --fine: ${address(fine(file))}; --inside: ${address(inside(file))};` : ''
  return `.icon-${name} { ${outline}${picture} }`
}

/** Names that stand as `icon-…` anywhere in the app's source. */
function used() {
  const found = new Set<string>()
  for (const file of readdirSync('src', { recursive: true, encoding: 'utf8' })) {
    if (!/\.(vue|ts)$/.test(file)) continue
    for (const [, name] of readFileSync(join('src', file), 'utf8').matchAll(/\bicon-([a-z0-9-]+)/g)) found.add(name!)
  }
  return Object.keys(names).filter((name) => found.has(name))
}

/** Writes the style of each icon; a build keeps only those that are used. */
export function icons(): Plugin {
  const id = 'virtual:icons.css'
  let building = false
  return {
    name: 'icons',
    configResolved: (config) => { building = config.command === 'build' },
    resolveId: (source) => source === id ? `\0${id}` : undefined,
    load: (source) => source === `\0${id}`
      ? (building ? used() : Object.keys(names)).map(rule).join('\n') : undefined,
  }
}
