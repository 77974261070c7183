import { watch } from 'vue'
import { Orvia } from './orvia'

/** Takes the page's title from its record. Until that has loaded the route's title shows. */
export function titlePage(title: () => string | false | undefined) {
  watch(title, (known) => { if (known) Orvia.rootScope.pageTitle = known }, { immediate: true })
}
