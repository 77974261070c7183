import { Orvia } from '../orvia'
import type { Section } from './sectionPermissions'

/** Reading rights show a section; adding, editing, sharing and cancelling need all of them. */
export const mayChange = (section: Section): boolean => !!Orvia.rootScope.kinfoldSectionPermissions?.[section]?.all
