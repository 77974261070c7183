import { OV_CONSTANTS } from '@/core/constants'
import type { MenuItem } from './menuItem'

const { BOTH, DESKTOP, MOBILE } = OV_CONSTANTS.PLATFORM

/** Entries that are also current on the pages of their own `select`, and not just on those of their sub-entries. */
const WITH_OWN_PAGES = [
  'support-item', 'claims-item', 'demo-program', 'my-doctor-item', 'my-health-item', 'covid-item', 'journey-item',
  'program-item', 'find-care-search',
]

const LAST = Number.MAX_SAFE_INTEGER
const inOrder = (key: 'order' | 'order_mobile') => (a: MenuItem, b: MenuItem) => (a[key] ?? LAST) - (b[key] ?? LAST)
const isFor = ({ permission, platform }: MenuItem, place: string) =>
  !!permission && (platform === place || platform === BOTH)

const isVisible = ({ hidden, permission }: MenuItem) => !hidden && permission !== false
const isTile = ({ hidden, main_menu_hidden, show_in_mobile }: MenuItem) =>
  !!show_in_mobile && !hidden && !main_menu_hidden

/** For the dashboard and narrow screens: the entries, and sub-entries that are tiles of their own. */
export const mobileList = (items: MenuItem[]): MenuItem[] => items
  .filter((item) => isFor(item, MOBILE))
  .flatMap((item) => [
    ...item.hidden ? [] : [withPages(item, (sub) => isVisible(sub) && !isTile(sub))],
    ...(item.sub_items ?? []).filter(isTile),
  ])
  .sort(inOrder('order_mobile'))

function withPages(item: MenuItem, isPage: (sub: MenuItem) => boolean): MenuItem {
  if (!item.sub_items?.length) return item
  const sub_items = item.sub_items.filter(isPage).sort(inOrder('order'))
  const own = WITH_OWN_PAGES.includes(item.id) ? item.select ?? [] : []
  return { ...item, sub_items, select: [...own, ...sub_items.flatMap(({ select }) => select ?? [])] }
}

/** The side menu of the wide layout. */
export const desktopList = (items: MenuItem[]): MenuItem[] => items
  .filter((item) => !item.hidden && isFor(item, DESKTOP))
  .map((item) => withPages(item, isVisible))
  .sort(inOrder('order'))
