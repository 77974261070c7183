import { expect, test } from 'vitest'
import type { KinfoldInviteDraft } from '@/shared/records/kinfoldMember'
import { findRelation } from './relation'

const choices = [['daughter', 'Hija'], ['cousin', 'Primo'], ['friend', 'Amigo']]
  .map(([id, display_text]) => ({ id: id!, display_text: display_text!, category: '', category_display: '' }))

test.each<[string, KinfoldInviteDraft, string | undefined]>([
  ['as it is displayed, in another language', { relationship: 'hija' }, 'daughter'],
  ['as the platform suggests it', { relationship: 'Primo hermano', relationship_raw: 'cousin' }, 'cousin'],
  ['as the member has chosen it, whatever was suggested', { relationship: choices[2], relationship_raw: 'cousin', subscriber_relation_raw: 'cousin' }, 'friend'],
  ['and not at all', {}, undefined],
  ['and not at all when it comes empty', { relationship: null } as never, undefined],
])('a relation is known %s', (_, member, id) => { expect(findRelation(member, choices)?.id).toBe(id) })
