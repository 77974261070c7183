/*
 * Lists kinds of health data with their devices, and leads on to a kind's detail page, to
 * connecting a source and to choosing the primary device. `loadRows` builds all rows from a single
 * request. After a source was connected or a primary device chosen, the rows load again, and the
 * event `sourcesChanged` tells other parts of the app about a change.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { allSent } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'
import { connectingSource, connectSource } from '@/shared/commonUtils/dialogs/connections/connectSource'
import type { WellnessDeviceEntry } from '../../connected_health/wellness'
import { sourcesOf, WELLNESS_KINDS } from '../../connected_health/wellnessKinds'

const UNLISTED = ['fitness', 'temperature', 'waterConsumption']
/**
 * Sorted by the view's key and not by its translated title, so the order is the same in every
 * language.
 */
const VIEWS = Object.keys(WELLNESS_KINDS).filter((view) => !UNLISTED.includes(view)).sort()
export interface HealthDataRow {
  view: string
  title: string
  devices: WellnessDeviceEntry[]
  primary?: WellnessDeviceEntry
}

/** All kinds of health data, each with the device that it comes from. */
export function HealthDataModalCtrl(services: Services, { modalInstance }: { modalInstance: ModalInstance }) {
  const { healthIDService, modalService } = services
  const vm = reactive({
    mayChange: mayChange('myFitness'),
    rows: loading(loadRows),
    connecting: connectingSource(),
    openDetail, addDevice, edit,
  })

  async function loadRows(): Promise<HealthDataRow[]> {
    const sources = await healthIDService.getWellnessDevices()
    return VIEWS.map((view) => {
      const { source, title } = WELLNESS_KINDS[view]!
      const devices = sourcesOf(sources, source)
      // `primary` stays undefined if none of the devices is marked as such.
      return { view, title: translate(title), devices, primary: devices.find(({ primary }) => primary) }
    })
  }

  async function openDetail(view: string) {
    // The dialog can't close while a source is being connected, so wait for that.
    if (vm.connecting.isSending) await allSent()
    // Comes after the wait above, since closing has to happen once nothing is being sent any more.
    modalInstance.close()
    // "Back" leads to the cards, even from the page `sources`.
    void openPage('my_fitness_detail', { view }, { reload: true, wayBack: { back: 'my_fitness', params: router.globals.params } })
  }

  function addDevice() {
    void vm.connecting.send(connectSource, ({ hasChanged }) => {
      // The event is only for real changes, while the rows here load again either way.
      if (hasChanged) Orvia.broadcast('sourcesChanged')
      void vm.rows.load()
    })
  }

  async function edit({ devices, primary, title }: HealthDataRow) {
    // The dialog closes without a value, so closing itself counts as a change. A rejected
    // `result`, as after dismissing, gives false and leaves the rows as they are.
    const isChanged = await modalService.open({
      templateUrl: OV_CONSTANTS.templateUrls.primarySource, controller: 'PrimarySourceModalCtrl', backdrop: 'static',
      resolve: { devicesData: { healthDataName: title, wellnessDevices: devices, primaryDevice: primary } },
    }).result.then(() => true, () => false)
    if (!isChanged) return
    // Today's values are those of the chosen source, so reload them.
    Orvia.broadcast('sourcesChanged')
    await vm.rows.load()
  }
  return vm
}
export type HealthDataModalCtrl = ReturnType<typeof HealthDataModalCtrl>
