import { reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { closeWithSession } from '@/modules/my_chart/modals/ConnectMyChartCtrl'
import type { MedicalSources } from '../connected_health/dodirUPIService'

const { HAPI_CONNECT_SOURCE_MIXPANEL_TEXT, HAPI_DEVICE_TYPE, HAPI_REMOVE_SOURCE_MIXPANEL_TEXT, templateUrls } = OV_CONSTANTS

/** The dialog stays until the member closes it, even on other pages. */
function connectionSuccess({ modalService }: Services, { modalInstance: { close, dismiss }, name }: { modalInstance: ModalInstance, name: string }) {
  const vm = reactive({ nonDismissable: true, name, close, dismiss })
  closeWithSession(vm, modalService)
  return vm
}

/** Hospitals, labs and others whose records come here through the aggregator. */
export function MedicalSourceCtrl(services: Services) {
  const { commonUtils, dodirUPIFactory, dodirUPIService, mixPanelService, modalService } = services
  const vm = reactive({
    mayChange: mayChange('myFitness'),
    sources: loading(async (): Promise<Partial<MedicalSources>> => (await dodirUPIService.getDodirUPIMedicalSources()).data),
    connecting: sending(() => translate('This provider could not be connected. Please try again.'), { mayRepeat: true }),
    connectMedicalSource: () => void vm.connecting.send(() => dodirUPIFactory.hasConsent(), (isAllowed) => isAllowed && connect()),
    goBack: () => void leadBack('clinical_summary'),
  })

  const connect = () => vm.connecting.send<unknown>(() => dodirUPIService.connect('medical'), () => vm.sources.load(), { found: findNew })
  async function findNew() {
    await vm.sources.load()
    const { new_added_sources, reconnected_sources } = vm.sources.data ?? {}
    return !!(new_added_sources?.length || reconnected_sources?.length) || undefined
  }

  /** Reports changed sources to analytics, and shows the member a new one. */
  function announce(data: Partial<MedicalSources>) {
    const [newSources, reConnectedSources] = [data.new_added_sources ?? [], data.reconnected_sources ?? []]
    const track = (event: string, count: number) => {
      for (let sent = 0; sent < count; sent++) mixPanelService.trackEvent(event, { type: HAPI_DEVICE_TYPE[0] })
    }
    const connected = [...newSources, ...reConnectedSources]
    track(HAPI_REMOVE_SOURCE_MIXPANEL_TEXT, data.recently_disconnected_sources?.length ?? 0)
    track(HAPI_CONNECT_SOURCE_MIXPANEL_TEXT, connected.length)
    if (!connected.length) return

    const names = data.source_name_provider_id_map ?? {}
    const report = (problem: string) =>
      commonUtils.captureException(problem, { newSources, reConnectedSources, sourceNameProviderIdMap: names })
    if (connected.length > 1) return report('More than one sources added in hapi connect modal')
    const name = data.connected_sources?.find(({ id }) => id === connected[0])?.source.name
    if (!name || !names[name]) return report('Provider Id not passed with Source Name in Update Sources')
    modalService.open({
      templateUrl: templateUrls.hapiConnectionSuccessModal, controller: connectionSuccess, backdrop: 'static', keyboard: false, resolve: { name },
    })
  }
  watch(() => vm.sources.data, (sources) => { if (sources) announce(sources) })
  return vm
}
export type MedicalSourceCtrl = ReturnType<typeof MedicalSourceCtrl>
