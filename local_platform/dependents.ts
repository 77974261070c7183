import { circleAtFirst } from './areas/kinfold'
import type { SampleMember } from './members'

/** Relatives covered by the member's insurance, for whom they may book visits: children, then the spouse. */
export const dependentsOf = (member: SampleMember, categories = ['Children', 'Spouse']) => categories
  .flatMap((category) => circleAtFirst(member).filter(({ relation_category }) => relation_category === category))
  .map(({ first_name = '', kinfold_id = 0, last_name = '', ...one }) =>
    ({ ...one, id: kinfold_id, first_name, last_name, full_name: `${first_name} ${last_name}` }))
