import type { InjectionKey, Ref } from 'vue'

/** Id of the error message of a control's group: see `<field-group>`. */
export const groupProblem: InjectionKey<Ref<string | undefined>> = Symbol('group problem')
