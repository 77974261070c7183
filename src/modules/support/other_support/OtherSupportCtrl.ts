/*
 * Lists a client's own help topics and opens the chosen one, in a dialog or on a page, as the
 * loaded content says. Member settings without a button text for these topics lead on to the app's
 * support page.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { OtherSupportContent } from '../supportService'

/** The client's own help topics. */
export function OtherSupportCtrl(services: Services) {
  const { dynamicSettingsService, modalService, supportService } = services
  const vm = reactive({
    content: loading(() => supportService.getOtherSupportItems()),
    open,
    goBack: () => { void leadBack('support') },
  })

  // The dialog gets the topic itself, the page only its index, by which it picks the topic from a
  // list it loads anew: index 2 is `topics[2]` in both.
  function open({ additional_support_page_content: topics = [], show_modal }: OtherSupportContent, index: number) {
    if (!show_modal) return void openPage('other_support_detail_section', { index })
    modalService.open({ templateUrl: OV_CONSTANTS.templateUrls.callEmailSupportModal, resolve: { supportItem: topics[index]! } })
  }

  // Clients without topics of their own use the app's support page.
  latest()(dynamicSettingsService.memberDynamicSettings())
    .then(({ client_info }) => { if (!client_info?.other_support_button_text) void leadOn('support') }, () => {})
  return vm
}
export type OtherSupportCtrl = ReturnType<typeof OtherSupportCtrl>
