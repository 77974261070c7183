import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import type { RouteParams, RouteState } from '../routes'
import { latestTarget } from './index'
import type { Change } from './index'

/** A section that the rights do not name grants nothing. */
export function hasStateAccess({ kinfoldSection, permission }: RouteState, params: RouteParams = {}): boolean {
  const section = typeof kinfoldSection === 'function' ? kinfoldSection(params) : kinfoldSection
  if (!section) return true
  const rights = Orvia.rootScope.kinfoldSectionPermissions?.[section]
  return !!rights?.[permission ? 'all' : 'read']
}

/** The part of an address before its first parameter, as the client's list of closed pages holds it. */
const fixedPart = (address: string) => address.split(/[{:?]/)[0]!.replace(/\/$/, '')

export async function isGuestDisabledPage({ url }: RouteState): Promise<boolean> {
  const closed = (await Orvia.services.dynamicSettingsService.clientFeatures()).guest_user_settings?.disabled_pages ?? []
  const page = fixedPart(url)
  return closed.some((address) => fixedPart(address.split('#')[1] ?? '') === page)
}

/** The page opens at once; a member who lacks a permission, and is still there, is moved on when the settings arrive. */
export function openOnlyWith(permissions: string[], { name: page }: RouteState) {
  const { commonUtils, dynamicSettingsService } = Orvia.services
  dynamicSettingsService.memberDynamicSettings().then(({ member_permissions }) => {
    const held = member_permissions as Record<string, unknown> | null | undefined
    const isAllowed = permissions.every((name) => held?.[name] === true)
    if (!isAllowed && latestTarget === page) void commonUtils.goToState('dashboard')
  }, () => {})
}

export function openOnlyWithRewards({ to, toParams, from, fromParams }: Change) {
  if (![...OV_CONSTANTS.REWARD_RELATED_STATES, ...OV_CONSTANTS.POINTS_RELATED_STATES].includes(to.name)) return
  const { commonUtils, dynamicSettingsService } = Orvia.services
  dynamicSettingsService.memberDynamicSettings().then((settings) => {
    if (settings.member_permissions?.rewards_permission !== true && latestTarget === to.name) {
      void commonUtils.goToState('journeys', toParams, from.name, fromParams)
    }
  }, () => {})
}
