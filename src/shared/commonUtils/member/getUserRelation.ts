import { Orvia } from '@/core/orvia'
import { kinfoldMembers } from './kinfoldMembers'

/** How the acting member is related to whoever signed in; nothing until the list of members has been stored. */
export function getUserRelation(): string | undefined {
  const { appStorage, kinfoldService } = Orvia.services
  const members = kinfoldMembers.get()
  if (!members) kinfoldService.getKinfoldSwitchChoices().catch(() => {})
  const acting = appStorage.get<UserInfo>('user_info')?.uuid
  return members?.find(({ username }) => username === acting)?.relationship
}
