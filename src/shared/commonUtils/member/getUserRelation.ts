import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { KinfoldSwitchChoice } from '@/modules/kinfold/kinfoldMember'

/** The relation in a stored list of Kinfold members, a JSON text, of the one who is acted for. */
export function findUserRelation(listText: string, userInfo: UserInfo | undefined): string | undefined {
  const members = JSON.parse(listText) as KinfoldSwitchChoice[]
  return members.find(({ username }) => username === userInfo?.uuid)?.relationship
}

/** How the acting member is related to whoever signed in; nothing until the list of members has been stored. */
export function getUserRelation(): string | undefined {
  const { appStorage, kinfoldService } = Orvia.services
  const members = localStorage.getItem(OV_CONSTANTS.APP_STORAGE_KEYS.KF_MEMBERS)
  if (members) return findUserRelation(members, appStorage.get<UserInfo>('user_info'))
  kinfoldService.getKinfoldSwitchChoices().catch(() => {})
}
