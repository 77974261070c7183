/*
 * Holds the state of the screen for one resource category. The name of the current route picks the
 * family, and its type goes into both requests. The resources and the category list load
 * separately; the list only supplies the title, so until it is there, or when no id in it matches,
 * the family's translated title shows.
 */
import { computed, reactive } from 'vue'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import { familyOf } from './families'

export function ResourceCategoryCtrl({ commonUtils, resourcesService }: Services, { params }: ScreenInputs) {
  const family = familyOf(router.globals.current.name)
  // Nothing reports a failure of this request: the title just stays the general one.
  const categories = loading(() => resourcesService.getCategoriesForClient({ resource_type: family.type }))
  return reactive({
    family,
    resources: loading(() => resourcesService.getResourcesInCategoryForClient({
      resource_type: family.type, get_no_category_resource: false, category_id: params.categoryId as string | undefined,
    })),
    failure: translateMarkup('An error occurred while fetching resources. [[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]]'),
    title: computed((): string => categories.data?.find(({ id }) => isSameId(id, params.categoryId))?.title
      ?? commonUtils.getTranslatedTitle(family.category)),
    goBack: () => { void leadBack(family.list) },
  })
}
export type ResourceCategoryCtrl = ReturnType<typeof ResourceCategoryCtrl>
