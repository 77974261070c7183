import { computed, nextTick, reactive, shallowReactive } from 'vue'
import type { InjectionKey } from 'vue'

/*
  A form and its fields.

    controller   const vm = reactive({ form: useForm(), email: '', save })
    template     <ov-form :form="vm.form" @submit="vm.save()">
                   <floating-input v-model="vm.email" name="email" type="email" :label="$t('Email')" required />
                   <button class="orvia-btns__primary" :aria-busy="vm.form.submitting">{{ $t('Save') }}</button>
                 </ov-form>

  Every field of the kit inside an `ov-form` belongs to it; `name` is only needed to speak of a field.
  `@submit` runs when all fields are valid, and not again before the promise it returns has settled.
  Otherwise the messages are shown and the first wrong field gets the focus.

    vm.form.setError('email', translate('This email is taken.'))   the server's refusal, shown under the field
    vm.form.valid, .dirty, .submitted, .fields.email?.errors       may be read anywhere, without redrawing on each key
*/

export interface FormField {
  readonly name: string
  /** Error keys, such as "required", "email" or "pattern". */
  readonly errors: readonly string[]
  readonly valid: boolean
  /** The member has been in the field and left it. */
  touched: boolean
  dirty: boolean
  /** What the server said about the value. It disappears when the value changes or the form is sent again. */
  refusal: string
  element(): HTMLElement | null | undefined
}

export interface OvForm {
  readonly fields: Readonly<Record<string, FormField | undefined>>
  /** Nothing is missing or mistyped. The server's refusals don't count, as another field may have caused them. */
  readonly valid: boolean
  readonly dirty: boolean
  /** The member has tried to send the form, so every message may show. */
  submitted: boolean
  readonly submitting: boolean
  /** How often fields have changed while the form was being sent. */
  lateChanges: number
  submit(handler?: () => unknown): Promise<void>
  /** Shows the server's refusal under a field. An empty text takes it away. */
  setError(name: string, text: string): void
  /** Forgets errors and changes; values stay. */
  reset(): void
  /** Called by fields. Returns the function that removes the field again. */
  join(field: FormField): () => void
}

export const formKey: InjectionKey<OvForm> = Symbol('form')

export function useForm(): OvForm {
  const all = shallowReactive(new Set<FormField>())
  const wrongFields = () => [...all].filter((field) => !field.valid)

  const form = reactive({
    // Fields without a name go by their index.
    fields: computed(() => Object.fromEntries([...all].map((field, place) => [field.name || place, field]))),
    valid: computed(() => [...all].every((field) => !field.errors.length)),
    dirty: computed(() => [...all].some((field) => field.dirty)),
    submitted: false,
    submitting: false,
    lateChanges: 0,

    async submit(handler?: () => unknown) {
      if (form.submitting) return
      for (const field of all) field.refusal = ''
      form.submitted = true
      if (form.valid) await run(handler)
      // If the handler has reset the form, errors no longer matter.
      if (form.submitted) await focusFirst(wrongFields())
    },

    setError(name: string, text: string) {
      const field = form.fields[name]
      if (field) field.refusal = text
    },

    reset() {
      form.submitted = false
      for (const field of all) Object.assign(field, { touched: false, dirty: false, refusal: '' })
    },

    join(field: FormField) {
      all.add(field)
      return () => { all.delete(field) }
    },
  })

  async function run(handler?: () => unknown) {
    form.submitting = true
    try { await handler?.() } finally { form.submitting = false }
  }

  return form
}

async function focusFirst(fields: FormField[]) {
  await nextTick()
  const elements = fields.map((field) => field.element()).filter((element) => !!element?.isConnected)
  const isBefore = (a: Node, b: Node) => !!(a.compareDocumentPosition(b) & Node.DOCUMENT_POSITION_FOLLOWING)
  elements.sort((a, b) => (isBefore(a!, b!) ? -1 : 1))[0]?.focus()
}
