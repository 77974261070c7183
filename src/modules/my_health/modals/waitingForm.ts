import { isOpenedAnew } from '@/core/backBySteps'
import { inTab } from '@/core/storage/stored'
import type { ClinicalDataForm } from './clinicalForms'

/** Of the form that waits while the member adds a provider. */
export const waitingForm = inTab<{ type: string, form: ClinicalDataForm }>('clinicalFormData')
/** For the pages that open such forms: whoever comes to them anew has given up what they had begun. */
export function forgetGivenUpForm() { if (isOpenedAnew()) waitingForm.remove() }
