import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'
import { figures, signs, things } from '../src/shared/icons/icons.ts'

const assets = 'node_modules/@phosphor-icons/core/assets'
const names: Record<string, string> = { ...signs, ...things }

const shapes = (file: string) => readFileSync(join(assets, file), 'utf8').match(/<(path|circle|ellipse|rect|polygon|line|polyline)[^>]*>/g)!
const address = (drawing: string[]) => {
  const svg = `<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 256 256'>${drawing.join('')}</svg>`
  return `url("data:image/svg+xml,${svg.replace(/"/g, "'").replace(/[<>#]/g, encodeURIComponent)}")`
}

/** The inside of an icon: the shapes that its two-tone drawing shows at an opacity of 0.2. */
export const inside = (file: string) => shapes(`duotone/${file}-duotone.svg`)
  .filter((shape) => shape.includes('opacity="0.2"')).map((shape) => shape.replace(' opacity="0.2"', ''))
export const fine = (file: string) => shapes(`light/${file}-light.svg`)

const outline = (name: string) => `.icon-${name} { --outline: ${address(shapes(`regular/${names[name]!}.svg`))}; }`
const figure = ([name, lines]: [string, string]) => `.icon-${name} { --outline: ${address([
  `<path d="${lines}" fill="none" stroke="black" stroke-width="16" stroke-linecap="round" stroke-linejoin="round"/>`,
])}; }`
const picture = (name: string) =>
  `.icon-${name} { --fine: ${address(fine(names[name]!))}; --inside: ${address(inside(names[name]!))}; }`

/** The icons that sign-in needs. All others, and the finer drawings for pictures, load after it. */
const first = [
  'caution', 'chevron-down', 'close', 'communication-language', 'face', 'fingerprint', 'info', 'privacy', 'success', 'support', 'view',
]
const sheets: Record<string, () => string[]> = {
  '\0virtual:first_icons.css': () => first.map(outline),
  '\0virtual:icons.css': () => [
    ...Object.keys(names).filter((name) => !first.includes(name)).map(outline), ...Object.entries(figures).map(figure),
    ...Object.keys(things).map(picture),
  ],
}

/** Writes a style for every icon. None can be left out: the server's menus name icons, too. */
export function icons(): Plugin {
  return {
    name: 'icons',
    resolveId: (source) => `\0${source}` in sheets ? `\0${source}` : undefined,
    load: (source) => sheets[source]?.().join('\n'),
    // Vite only collects licences of imported packages. The icon package's files are just read, so add its licence here.
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const licenses = bundle['licenses.md']
        if (licenses?.type === 'asset') licenses.source += `\n## @phosphor-icons/core\n\n${readFileSync(join(assets, '../LICENSE'), 'utf8')}`
      },
    },
  }
}
