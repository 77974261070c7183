import { existsSync, readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import { pictureIcons } from '../../build/picture_icons'
import { OV_CONSTANTS } from '../core/constants/first'
import { images } from '../core/constants/images'
import type { Edition, Palette } from './edition'

const editions = Object.values(import.meta.glob<Edition>('./*/index.ts', { eager: true, import: 'edition' }))

function light(color: string) {
  const digits = color.length === 4 ? [...color.slice(1)].map((digit) => digit + digit) : color.slice(1).match(/../g)!
  const [red, green, blue] = digits.map((pair) => parseInt(pair, 16) / 255)
    .map((part) => part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4)
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}
function contrast(one: string, other: string) {
  const [dark, bright] = [light(one), light(other)].sort((a, b) => a - b)
  return (bright! + 0.05) / (dark! + 0.05)
}

const PAIRS: [words: keyof Palette, ground: keyof Palette, least: number][] = [
  ['white', 'primaryBase', 4.5], ['white', 'accentBase', 4.5], ['white', 'primaryActive', 4.5], ['white', 'brand', 4.5],
  ['primaryBase', 'primaryLight', 4.5], ['blackish', 'primaryBaseLg', 4.5], ['blackish', 'secondary', 4.5],
  ['gray2', 'primaryLight', 4.5], ['active', 'white', 3], ['active', 'primaryLight', 3], ['secondary', 'brand', 3],
]

test.each(editions.map((edition) => [edition.CLIENT_NAME, edition] as const))('%s can be read', (_, { PALETTE }) => {
  const faint = PAIRS.filter(([words, ground, least]) => contrast(PALETTE[words], PALETTE[ground]) < least)
  expect(faint).toEqual([])
})

test('every picture that the app names is there', () => {
  const named = JSON.stringify([images, editions.map(({ THEME_URLS }) => THEME_URLS)]).match(/(images|themes)\/[^"]+/g)!
  expect(named.filter((path) => !(path in pictureIcons) && !existsSync(`public/${path}`))).toEqual([])
  const drawings = new Set(readdirSync('node_modules/@phosphor-icons/core/assets/light'))
  expect(Object.values(pictureIcons).filter((icon) => !drawings.has(`${icon}-light.svg`))).toEqual([])
})

test('every edition but Orvia has contacts and slogans of its own', () => {
  const { CLIENT_SUPPORT_EMAIL, en, es, NOTICES_EMAIL, SUPPORT_PHONE_NUMBERS } = OV_CONSTANTS
  const tables = { CLIENT_SUPPORT_EMAIL, SUPPORT_PHONE_NUMBERS, NOTICES_EMAIL, 'en.SLOGANS': en.SLOGANS, 'es.SLOGANS': es.SLOGANS }
  const missing = editions.filter(({ APP_PORTAL }) => APP_PORTAL !== 'orvia').flatMap(({ APP_PORTAL }) =>
    Object.entries(tables).filter(([, table]) => !(APP_PORTAL in table)).map(([name]) => `${name} lacks "${APP_PORTAL}"`))
  expect(missing, 'Members would be sent to Orvia').toEqual([])
})
