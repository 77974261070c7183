import { Orvia } from '@/core/orvia'
import type { KinfoldSwitchChoice } from '../../records/kinfoldMember'
import { kinfoldMembers } from './kinfoldMembers'

const relationOf = (uuid: string | undefined, members?: KinfoldSwitchChoice[]) =>
  members?.find(({ username }) => username === uuid)?.relationship

/** The relation of `userInfo` in the stored list of members, given as JSON text. For views from outside packages. */
export const findUserRelation = (listText: string, userInfo: UserInfo): string | undefined =>
  relationOf(userInfo.uuid, JSON.parse(listText) as KinfoldSwitchChoice[])

/** How the acting member is related to the person who signed in. Undefined until the list of members is stored. */
export function getUserRelation(): string | undefined {
  const { appStorage, kinfoldService } = Orvia.services
  const members = kinfoldMembers.get()
  if (!members) kinfoldService.getKinfoldSwitchChoices().catch(() => {})
  return relationOf(appStorage.get<UserInfo>('user_info')?.uuid, members)
}
