import { Orvia } from '@/core/orvia'

/** Reports to analytics who has signed in, but not an administrator who acts for the member. */
export function initMixPanelForUser(memberId: string | number | undefined, onIdentified: () => void, isDemo = false) {
  const { $mixPanel, appStorage, dynamicSettingsService } = Orvia.services
  if (appStorage.get('isAdminImpersonation')) return
  $mixPanel.addSuperProperties({ distinct_id: memberId, ...isDemo && { demo_user: true } })
  $mixPanel.identify(memberId)
  dynamicSettingsService.memberDynamicSettings().then(({ client_info }) => {
    $mixPanel.addSuperProperties({ client: client_info?.name })
    $mixPanel.registerBasicSuperProperties()
    $mixPanel.people.set('member_id', memberId, onIdentified)
  }, () => {})
}
