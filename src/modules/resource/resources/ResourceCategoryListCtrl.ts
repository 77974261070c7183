/*
 * Holds the state of the screen that lists resource categories. The route's name picks the family,
 * whose type limits both requests. They start together and end in one `content`, so the screen has
 * a single loading state, and only a failure of the categories makes it fail.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { translateMarkup } from '@/core/texts/markup'
import { readWayBack } from '@/core/wayBack'
import { familyOf } from './families'

/** The client's programs or COVID-19 resources, those without a category first. */
export function ResourceCategoryListCtrl({ commonUtils, resourcesService }: Services) {
  const family = familyOf(router.globals.current.name)
  const { type: resource_type } = family
  const prefix = `${OV_CONSTANTS.PROGRAM_MIXPANEL_TEXT} - Programs - `
  return reactive({
    family,
    content: loading(async () => {
      const [categories, resources] = await Promise.all([
        resourcesService.getCategoriesForClient({ resource_type }),
        // If these fail, the categories still show.
        resourcesService.getResourcesInCategoryForClient({ resource_type, get_no_category_resource: true }).catch(() => undefined),
      ])
      // `resources` is undefined after a failed request, but an empty list when the client has
      // none without a category.
      return { categories, resources }
    }),
    failure: translateMarkup('An error occurred while fetching resource categories. [[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]]'),
    title: commonUtils.getTranslatedTitle(family.list),
    isBack: !!readWayBack().back,
    // Only programs have a click event. For COVID-19 resources this gives undefined, so callers
    // must cope with having no event.
    eventOf: (title = '') => resource_type === OV_CONSTANTS.RESOURCE_TYPES.PROGRAM ? `${prefix}Clicked ${title}` : undefined,
    goBack: () => { void leadBack('dashboard') },
  })
}
export type ResourceCategoryListCtrl = ReturnType<typeof ResourceCategoryListCtrl>
