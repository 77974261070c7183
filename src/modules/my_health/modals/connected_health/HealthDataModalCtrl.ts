import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { latest } from '@/core/latest'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { RouteParams } from '@/core/routes'
import { translate } from '@/core/texts/texts'
import { connectSource } from '@/shared/commonUtils/dialogs/connections/connectSource'
import type { ModalInstance } from '@/shared/modal/modalService'
import type { WellnessDeviceEntry } from '../../connected_health/wellness'
import { WELLNESS_KINDS } from '../../connected_health/wellnessKinds'

const VIEWS = [
  'bloodGlucose', 'bloodOxygen', 'bloodPressure', 'bmi', 'bodyFat', 'calories', 'heartRate', 'height', 'sleep', 'steps', 'weight',
]
export interface HealthDataRow {
  view: string
  title: string
  devices: WellnessDeviceEntry[]
  primary?: WellnessDeviceEntry
}
interface Inputs { params: RouteParams, modalInstance: ModalInstance }

/** All kinds of health data, each with the device that it comes from. */
export function HealthDataModalCtrl(services: Services, { modalInstance, params }: Inputs) {
  const { commonUtils, healthIDService, modalService } = services
  const newest = latest()
  const vm = reactive({
    mayChange: mayChange('myFitness'),
    rows: loading(loadRows),
    isConnecting: false,
    openDetail, addDevice, edit,
  })

  async function loadRows(): Promise<HealthDataRow[]> {
    const sources = await healthIDService.getWellnessDevices()
    return VIEWS.map((view) => {
      const { source, title } = WELLNESS_KINDS[view]!
      const devices = sources[source!] ?? []
      return { view, title: translate(title), devices, primary: devices.find(({ primary }) => primary) }
    })
  }

  function openDetail(view: string) {
    modalInstance.close()
    void commonUtils.goToState('my_fitness_detail', { view }, 'my_fitness', params, undefined, true, false, { inherit: false })
  }

  async function addDevice() {
    vm.isConnecting = true
    try {
      const { hasChanged } = await newest(connectSource())
      if (hasChanged) Orvia.broadcast('sourcesChanged')
      await vm.rows.load()
    } catch {
      // The list stays as it was.
    }
    vm.isConnecting = false
  }

  async function edit({ devices, primary, title }: HealthDataRow) {
    const isChanged = await modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.primarySource, controller: 'PrimarySourceModalCtrl', size: 'SIZE_414', backdrop: 'static',
      windowClass: 'animate-bottom',
      resolve: { devicesData: { healthDataName: title, wellnessDevices: devices, primaryDevice: primary } },
    }).result.then(() => true, () => false)
    if (isChanged) await vm.rows.load()
  }
  return vm
}
export type HealthDataModalCtrl = ReturnType<typeof HealthDataModalCtrl>
