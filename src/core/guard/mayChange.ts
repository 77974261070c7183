import { Orvia } from '../orvia'
import type { Section } from './sectionPermissions'

/** Whether the current member may add, edit, share or cancel in a section. */
export const mayChange = (section: Section): boolean => !!Orvia.rootScope.kinfoldSectionPermissions?.[section]?.all
