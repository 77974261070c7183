import { OV_CONSTANTS } from '../constants/first'
import { withWayBack } from '../openPage'
import { Orvia } from '../orvia'
import type { RouteParams, RouteState } from '../routes'
import { openInstead } from './errorPages'
import type { KinfoldSectionPermissions } from './sectionPermissions'
import { latestTarget } from './wantedPage'
import type { Change } from './wantedPage'

export type Rights = Partial<KinfoldSectionPermissions>

/** Whether the rights open a page. Sections that they don't name are closed. */
export function hasStateAccess({ kinfoldSection, permission }: RouteState, params: RouteParams = {}, rights?: Rights): boolean {
  const sections = typeof kinfoldSection === 'function' ? kinfoldSection(params) : kinfoldSection
  if (!sections) return true
  const held = rights ?? Orvia.rootScope.kinfoldSectionPermissions
  return [sections].flat().some((section) => !!held?.[section]?.[permission ? 'all' : 'read'])
}

/** Sections where guests look for care and help. All others, and the pages in OF_RECORD, show a member's record. */
const OPEN_TO_GUESTS: unknown[] = ['doctors', 'pharmacies', 'teladoc', 'restrictedSection']
const OF_RECORD = /^\/(health-id|kinfold|mychart|(my-)?profile|notifications|security|todos)\b/
export const isOfRecord = ({ kinfoldSection, url }: RouteState): boolean => OF_RECORD.test(url)
  || (!!kinfoldSection && typeof kinfoldSection !== 'function' && ![kinfoldSection].flat().some((section) => OPEN_TO_GUESTS.includes(section)))

/**
 * An address without its parameters, to compare pages. "/support/" becomes "/support",
 * but "/support/{id}/" becomes "/support/", so that clients can close either to guests.
 */
const withoutParams = (address: string) => address.split('?')[0]!.replace(/:\w+|\{.*?\}/g, '').replace(/\/$/, '')

export async function isGuestDisabledPage({ url }: RouteState): Promise<boolean> {
  const closed = (await Orvia.services.dynamicSettingsService.clientFeatures()).guest_user_settings?.disabled_pages ?? []
  const page = withoutParams(url)
  return closed.some((address) => withoutParams(address.split('#')[1] ?? '') === page)
}

/** Lets the page open. If the settings then lack a permission, and the member is still on the page, the dashboard opens. */
export function openOnlyWith(permissions: readonly string[], { name: page }: RouteState) {
  const { dynamicSettingsService } = Orvia.services
  dynamicSettingsService.memberDynamicSettings().then(({ member_permissions }) => {
    const held = member_permissions as Record<string, unknown> | null | undefined
    const isAllowed = permissions.every((name) => held?.[name] === true)
    if (!isAllowed && latestTarget === page) openInstead('dashboard')
  }, () => {})
}

export function openOnlyWithRewards({ to, toParams, from, fromParams }: Change) {
  const tellsPoints = OV_CONSTANTS.POINTS_RELATED_STATES.includes(to.name)
  if (!tellsPoints && !OV_CONSTANTS.REWARD_RELATED_STATES.includes(to.name)) return
  Orvia.services.dynamicSettingsService.memberDynamicSettings().then(({ member_permissions: held }) => {
    const isAllowed = held?.rewards_permission === true && !(tellsPoints && held.points_permission === false)
    if (isAllowed || latestTarget !== to.name) return
    const { params } = withWayBack('journeys', toParams, { back: from.name, params: fromParams })
    openInstead('journeys', { params })
  }, () => {})
}
