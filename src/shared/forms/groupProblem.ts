import type { InjectionKey, Ref } from 'vue'

/** Id of what is wrong with the group that a control belongs to: see `<field-group>`. */
export const groupProblem: InjectionKey<Ref<string | undefined>> = Symbol('group problem')
