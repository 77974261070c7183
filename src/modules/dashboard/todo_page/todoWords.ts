/*
 * Words the reason for doing to-dos, shared by two dialogs, and mentions points just if the
 * member's current permissions include them.
 */
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

export const whyDoThem = () => translate(Orvia.rootScope.memberPermissions?.points_permission
  ? 'Completing the items on your to-do list will earn you points, personalize your experience, and best of all: help you manage your health.'
  : 'Completing the items on your to-do list will personalize your experience and help you manage your health.')
