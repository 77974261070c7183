import { OV_CONSTANTS } from '../constants'
import { Orvia } from '../orvia'
import { router } from '../router'
import type { RouteState } from '../routes'
import type { Change } from './index'

/** A section that the rights do not name grants nothing. */
export function hasStateAccess({ kinfoldSection, permission }: RouteState): boolean {
  if (!kinfoldSection) return true
  const rights = Orvia.rootScope.kinfoldSectionPermissions?.[kinfoldSection]
  return !!rights?.[permission ? 'all' : 'read']
}

/** The part of an address before its first parameter, as the client's list of closed pages holds it. */
const fixedPart = (address: string) => address.split(/[{:?]/)[0]!.replace(/\/$/, '')

export async function isGuestDisabledPage({ url }: RouteState): Promise<boolean> {
  const closed = (await Orvia.services.dynamicSettingsService.clientFeatures()).guest_user_settings?.disabled_pages ?? []
  const page = fixedPart(url)
  return closed.some((address) => fixedPart(address.split('#')[1] ?? '') === page)
}

/** The page opens at once; a member who lacks a permission is moved on when the settings arrive. */
export function openOnlyWith(permissions: string[]) {
  const { commonUtils, dynamicSettingsService } = Orvia.services
  dynamicSettingsService.memberDynamicSettings().then(() => {
    const held = Orvia.rootScope.memberPermissions as Record<string, unknown> | undefined
    if (!permissions.every((name) => held?.[name] === true)) void commonUtils.goToState('dashboard')
  }, () => {})
}

export function openOnlyWithRewards({ to, toParams, from, fromParams }: Change) {
  if (![...OV_CONSTANTS.REWARD_RELATED_STATES, ...OV_CONSTANTS.POINTS_RELATED_STATES].includes(to.name)) return
  const { commonUtils, dynamicSettingsService } = Orvia.services
  dynamicSettingsService.memberDynamicSettings().then((settings) => {
    if (settings.member_permissions?.rewards_permission !== true) {
      void commonUtils.goToState('journeys', toParams, from.name, fromParams)
    }
  }, () => {})
}

export const addressOf = (state: string) => router.stateService.href(state, {}, { absolute: true })
