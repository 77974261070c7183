import { computed, inject, onScopeDispose, reactive } from 'vue'
import { afterPress } from './afterPress'
import { formKey } from './useForm'
import type { FormField } from './useForm'

interface FieldInputs {
  name: () => string | undefined
  /** Keys of what is wrong with the value now. */
  errors: () => string[]
  /** What gets the focus when this is the first wrong field. */
  element: FormField['element']
  /** The screen asks for the error look. */
  isErrored?: () => boolean | undefined
  /** It belongs to no form around it. */
  alone?: boolean
}

/** What a component of the kit needs to be a field: of the form around it, or on its own. */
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
    /** What is wrong may be told: never before the member has left the field, except that a text grows too long. */
    told: computed((): boolean => !!form?.submitted || field.touched || !!field.refusal || !!isErrored()
      || (field.dirty && field.errors.includes('maxlength'))),
    /** The error look. */
    errored: computed((): boolean => !!isErrored() || (field.told && !field.valid)),
    /** The member has changed the value. */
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
