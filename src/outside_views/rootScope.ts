import { Orvia } from '@/core/orvia'
import { handleError } from '@/core/reporting/viewPackageErrors'
import { router } from '@/core/router'
import { completeTask } from '@/shared/commonUtils/navigation/wayBack'

const { rootScope, services } = Orvia

Object.assign(rootScope, {
  completedChallenges: rootScope.completedChallenges ?? [],
  handleError,
  backbutton(eventName?: string) {
    if (eventName) services.mixPanelService.trackEvent(eventName, {}, true)
    history.back()
  },
  reloadState: () => router.stateService.reload(),
  assignValueToObjectKey(record: Record<string, unknown>, key: string, value: unknown) { record[key] = value },
  redirectToInternalUrl: (path: string) => completeTask(path, router.globals.current.name),
})
