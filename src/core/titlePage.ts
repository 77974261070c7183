import { watch } from 'vue'
import { Orvia } from './orvia'

/** For a page whose record names it: until then it is called as its route says. */
export function titlePage(title: () => string | false | undefined) {
  watch(title, (known) => { if (known) Orvia.rootScope.pageTitle = known }, { immediate: true })
}
