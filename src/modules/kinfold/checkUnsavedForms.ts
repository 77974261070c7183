import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'

/** Section id to permission id. */
type Grants = Record<string, string | number | undefined>

const FULL_ACCESS = OV_CONSTANTS.SECTIONS_MAP.all
const emptyForm = () => ({ first_name: '', last_name: '', relationship: '', email: '', selected: {} as Grants })
const differ = (a: Grants, b: Grants) => Object.keys({ ...a, ...b }).some((key) => a[key] !== b[key])

/** Finds unsaved changes on the page of a Kinfold member's permissions. */
export class CheckUnsavedForms {
  originalData = emptyForm()
  updatedData = emptyForm()

  resetAllData() {
    this.originalData = emptyForm()
    this.updatedData = emptyForm()
  }

  checkKinfoldPageData(): boolean {
    const { selected: before, ...original } = this.originalData
    const { selected: now, ...updated } = this.updatedData
    if (differ(original, updated)) return true
    // Full access includes all other sections, so only compare its own permission.
    return before[FULL_ACCESS] && now[FULL_ACCESS] ? before[FULL_ACCESS] !== now[FULL_ACCESS] : differ(before, now)
  }
}

declare module '@/core/orvia' {
  interface Services { checkUnsavedForms: CheckUnsavedForms }
}
Orvia.service('checkUnsavedForms', () => new CheckUnsavedForms())
forgetWithMember({ forget: () => Orvia.services.checkUnsavedForms.resetAllData() })
