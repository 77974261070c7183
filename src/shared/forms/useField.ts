import { computed, inject, onScopeDispose, reactive } from 'vue'
import { afterPress } from './afterPress'
import { formKey } from './useForm'
import type { FormField } from './useForm'

interface FieldInputs {
  name: () => string | undefined
  /** Error keys of the current value. */
  errors: () => string[]
  /** What gets the focus when this is the first wrong field. */
  element: FormField['element']
  /** Whether the screen wants the field to look wrong. */
  isErrored?: () => boolean | undefined
  /** Doesn't join the form around it. */
  alone?: boolean
}

/** State of a field, which joins the form around it, if any. */
export function useField({ name, errors, element, isErrored = () => false, alone }: FieldInputs) {
  const form = alone ? undefined : inject(formKey, undefined)
  const field = reactive({
    name: computed(() => name() ?? ''),
    errors: computed(errors),
    valid: computed((): boolean => !field.errors.length && !field.refusal),
    touched: false,
    dirty: false,
    refusal: '',
    element,
    /** Errors may show: after the member has left the field or tried to send the form, or at once if the text is too long. */
    told: computed((): boolean => !!form?.submitted || field.touched || !!field.refusal || !!isErrored()
      || (field.dirty && field.errors.includes('maxlength'))),
    errored: computed((): boolean => !!isErrored() || (field.told && !field.valid)),
    change() {
      field.dirty = true
      field.refusal = ''
      if (form?.submitting) form.lateChanges++
    },
    leave() {
      afterPress(() => { field.touched = true })
    },
  })
  if (form) onScopeDispose(form.join(field))
  return field
}
export type Field = ReturnType<typeof useField>
