import type { Section } from './sectionPermissions'
import { Orvia } from '../orvia'

/** Reading rights show a section; adding, editing, sharing and cancelling need all of them. */
export const mayChange = (section: Section): boolean => !!Orvia.rootScope.kinfoldSectionPermissions?.[section]?.all
