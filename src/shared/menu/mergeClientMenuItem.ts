import { pageOpens } from '@/core/guard/pathOpens'
import { recordsOf } from '@/core/rest/recordsOf'
import { destinationOf, isDestination } from './destinations'
import type { ClientMenuItem, MenuItem, MenuKey, Viewer } from './menuItem'
import { menuMergeDefaults } from './menuMergeDefaults'

type Defaults = ReturnType<typeof menuMergeDefaults>

/** Entries that open the provider search. */
const CARE: MenuKey[] = ['urgentCare', 'emergencyCare', 'primaryCare']

function opens(key: MenuKey, viewer: Viewer) {
  if (CARE.includes(key)) return pageOpens('find_a_doctor', {}, viewer.rights)
  const page = destinationOf(key, viewer)
  return page ? pageOpens(page.state, page.params, viewer.rights) : !isDestination(key)
}

/**
 * Completes an entry of a client's menu with our defaults. Returns undefined
 * for an unknown entry, or if none of its pages is open to the acting member.
 */
function mergeClientMenuItem(sent: ClientMenuItem, defaults: Defaults, viewer: Viewer): MenuItem | undefined {
  // `null` stands for a value that the client left open, so ours holds.
  const item = Object.fromEntries(Object.entries(sent).filter(([, value]) => value !== null)) as unknown as ClientMenuItem
  if (!Object.hasOwn(defaults, item.id)) return undefined
  const own = defaults[item.id]!
  const { allowed_access, click_disabled, dashboard_order, external_link, icon_url } = item
  const title = own.title ?? item.title
  const title_mobile = item.title_mobile
  const merged: MenuItem = {
    ...own, ...item as MenuItem, title, order_mobile: dashboard_order, link: external_link,
    icon: icon_url ? undefined : item.icon, image: icon_url || item.image,
    desktop_icon_url: item.desktop_icon_url || (item.desktop_icon ? undefined : icon_url),
  }
  if (typeof allowed_access === 'boolean') merged.permission = allowed_access
  if (typeof click_disabled === 'boolean') merged.disabled = click_disabled
  if (item.subitem_visible_in_mobile) merged.show_in_mobile = true
  if (viewer.isSpanish) {
    merged.title = item.translated_title || title
    if (title_mobile) merged.title_mobile = item.translated_title_mobile || merged.title
  }
  merged.sub_items = recordsOf(item.sub_items).flatMap((sub) => mergeClientMenuItem(sub, defaults, viewer) ?? [])
  // Clients don't know what a helper may see, so an entry leads to the first of its pages that is open to them.
  const shown = merged.sub_items.filter(({ hidden, permission }) => !hidden && permission !== false)
  const ways = [merged.default_sub_item_id, merged.state, ...shown.map(({ state }) => state)].filter((key) => !!key)
  if (merged.link || !ways.length) return merged
  const way = ways.find((key) => opens(key, viewer))
  return way && { ...merged, default_sub_item_id: way }
}

export function mergeClientMenu(items: ClientMenuItem[], viewer: Viewer): MenuItem[] {
  const defaults = menuMergeDefaults(viewer)
  return recordsOf(items).flatMap((item) => mergeClientMenuItem(item, defaults, viewer) ?? [])
}
