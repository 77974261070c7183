/*
 * Loads the one resource that the address names, fits its button to the phone, and opens the
 * button's address when it is pressed. The stored resource is already fitted, so `act` needs no
 * knowledge of phones. Both actions are tracked before they navigate.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { openAddress } from '@/core/native/openAddress'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { translateMarkup } from '@/core/texts/markup'
import { followAction } from '@/shared/commonUtils/navigation/followAction'
import { familyOf } from './families'
import type { Resource } from './resourcesService'

/** iPhones and Android phones may have a button address and label of their own. */
function forThisPhone(resource: Resource): Resource {
  const { isApplePlatform, IS_ANDROID } = Orvia.rootScope
  const phone = isApplePlatform ? 'iOS' : IS_ANDROID ? 'android' : undefined
  const { button_texts, button_urls } = resource.extra_info ?? {}
  // Undefined on other devices, and for a resource without addresses for phones.
  const own = phone && button_urls?.[phone]
  // Later spreads win. Address and browser flag change together: a phone's own address without a
  // flag gets false, not the flag of the general address. The label is replaced independently of
  // both.
  return {
    ...resource,
    ...own?.url && { button_url: own.url, open_external_browser: !!own.open_external_browser },
    ...phone && button_texts?.[phone] && { button_text: button_texts[phone] },
  }
}

export function ResourceCtrl({ commonUtils, mixPanelService, resourcesService }: Services, { params }: ScreenInputs) {
  const family = familyOf(router.globals.current.name)
  const id = params.resourceId as string | undefined
  // Reads `vm` only when called, because `vm` is assigned further down. Before the resource has
  // loaded, the title in the event is empty.
  const track = (event: string) => {
    mixPanelService.trackEvent(`${OV_CONSTANTS.PROGRAM_MIXPANEL_TEXT} - ${vm.resource.data?.title_raw ?? ''} - ${event}`)
  }
  const vm = reactive({
    resource: loading(load),
    failure: translateMarkup('An error occurred while fetching the resource. [[aTag]] Please refresh [[aTagEnd]]. If problem persists, please contact us at [[email]]'),
    title: commonUtils.getTranslatedTitle(family.detail),
    act({ button_text_raw, button_url = '', is_internal_url, open_external_browser }: Resource) {
      track(`Clicked ${button_text_raw}`)
      // Internal addresses go through the app's own navigation. For others the flag sets both the
      // target and the last argument, which is its opposite: true gives '_system' and false.
      if (is_internal_url) void followAction(button_url, true, true)
      else openAddress(button_url, open_external_browser ? '_system' : '_blank', !open_external_browser)
    },
    goBack() {
      track('Clicked Back Arrow')
      void leadBack(family.list)
    },
  })

  async function load() {
    if (!id) {
      // Leads to the family's list first; the error then keeps `resource` from counting as loaded
      // without data.
      await leadOn(family.list)
      throw new Error('No page was named.')
    }
    return forThisPhone(await resourcesService.getResourceDetail(id))
  }
  return vm
}
export type ResourceCtrl = ReturnType<typeof ResourceCtrl>
