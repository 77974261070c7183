import { computed, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import { sending, whenSent } from '@/core/sending/sending'
import { usePreference } from '@/core/sending/usePreference'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import { unitOf } from '@/shared/filters/units'
import type { GraphMode } from '@/shared/graphs/series'
import type { MyFitnessCtrl } from './MyFitnessCtrl'
import type { WellnessDeviceEntry } from './wellness'
import { inCelsius, outside, shownDetail, written } from './wellnessDetail'
import type { ShownDetail, Temperature } from './wellnessDetail'
import { sourcesOf, WELLNESS_KINDS } from './wellnessKinds'

const { DATE_RANGE_DICT, ISO_DATE_FORMAT, templateUrls } = OV_CONSTANTS
interface Period { tab: GraphMode, title: string, average: string, caption: string }
const PERIODS: Period[] = [
  { tab: 'DayView', title: 'Day', average: 'Day Average', caption: 'Time of the Day' },
  { tab: 'WeekView', title: 'Week', average: 'Week Average', caption: 'Day of Month' },
  { tab: 'MonthView', title: 'Month', average: 'Month Average', caption: 'Month of Year' },
  { tab: 'YearView', title: 'Year', average: 'Year Average', caption: 'Year' },
]

interface ShownValue { value: string, text: string, warning?: string }

/** The readings of one kind over a period. */
export function WellnessDetailCtrl(services: Services, { screen }: { screen: MyFitnessCtrl }) {
  const { dodirUPIService, modalService, myHealthService } = services
  const { activeView: view, mayAdd, params } = screen
  const kind = WELLNESS_KINDS[view]!
  let selectedTab: GraphMode = 'MonthView'
  /** Whether `onHomeScreen` has been read. Later answers don't set it again, as the member may have changed it. */
  let isHomeScreenKnown = false
  whenSent(() => { isHomeScreenKnown = false })
  const failure = () => translate('An error occurred while trying to modify your fitness dashboard.')

  const vm = reactive({
    view, kind, mayAdd,
    periods: PERIODS.map(({ tab, title }) => ({ title: translate(title), action: () => selectTab(tab) })),
    tabIndex: PERIODS.findIndex(({ tab }) => tab === selectedTab) as number | undefined,
    /** The period of the readings on the screen. A newly chosen one counts once its readings have loaded. */
    period: computed((): Period => PERIODS.find(({ tab }) => tab === vm.readings.data?.tab) ?? PERIODS[vm.tabIndex ?? 0]!),
    unit: 'Farenheit' as Temperature,
    readings: loading(loadWellnessDetail),
    wellnessSources: loading(loadSources),
    choosing: sending(failure),
    /**
     * Whether this kind of reading has a card on the Connected Health home
     * screen. The platform can only toggle this, so read the current state first.
     */
    onHomeScreen: usePreference(async (isOn) => {
      const { visible_on_health_id, wellness_type_id } = await read(0)
      if (visible_on_health_id !== isOn) await myHealthService.toggleHealthIdVisibility(wellness_type_id)
    }, failure),
    shown: computed((): ShownDetail | undefined => {
      const detail = vm.readings.data?.detail
      return detail && vm.unit === 'Celsius' ? inCelsius(detail) : detail
    }),
    values: computed((): ShownValue[] => valuesOf(vm.shown)),
    selectPrimaryDevice, showDataPoints,
    toggleTemperatureUnit: () => { vm.unit = vm.unit === 'Celsius' ? 'Farenheit' : 'Celsius' },
  })

  /** The readings from `days` days ago until today. */
  function read(days: number) {
    const day = (daysAgo: number) => moment().subtract(daysAgo, 'days').format(ISO_DATE_FORMAT)
    return myHealthService[kind.detail]({ from_date: day(days), to_date: day(0), timezone_offset: moment().format('Z') })
  }
  async function loadWellnessDetail() {
    const tab = selectedTab
    const answer = await read(DATE_RANGE_DICT[tab])
    if (!isHomeScreenKnown && !vm.onHomeScreen.saving.isSending) vm.onHomeScreen.load(answer.visible_on_health_id)
    isHomeScreenKnown = true
    return { answer, tab, detail: shownDetail(view, answer) }
  }
  function selectTab(tab: GraphMode) {
    if (tab === selectedTab) return
    selectedTab = tab
    void vm.readings.load()
  }

  function valuesOf(detail?: ShownDetail): ShownValue[] {
    if (!detail) return []
    const { average, current, measuredAt } = detail
    const given = vm.readings.data!.answer.unit
    const unit = view === 'temperature' ? vm.unit === 'Celsius' ? '°C' : '°F' : shownUnit(given)
    const currentText = measuredAt
      ? `${translate('as of')} ${moment.utc(measuredAt).local().format(translate('hh:mmA - MM/DD/YYYY'))}` : translate('Today')
    const shown = (value: ShownDetail['current'], text: string, isAverage = false) => {
      const write = (one: typeof value) => written(view, one, isAverage, given)
      const warning = outside(value, detail, write)
      const words = String(write(value))
      // Of a sensor's "LOW" only the warning shows, which reads the same.
      return { value: /\d/.test(words) ? `${words} ${unit}`.trim() : warning ? '' : words, text, warning }
    }
    return [shown(current, currentText), shown(average, translate(vm.period.average), true)]
      .filter(({ value, warning }) => value || warning)
  }
  /** Heights and steps need no unit, and weights always show in pounds. */
  const shownUnit = (given?: string) => view === 'weight' ? kind.unit! : ['height', 'steps'].includes(view) || !given ? '' : translate(given)

  // Sources

  async function loadSources(): Promise<(WellnessDeviceEntry & { image?: string })[]> {
    const sources = sourcesOf(await myHealthService.getWellnessDevices(), kind.source)
    const connected = dodirUPIService.dataModel.sources?.connected_sources ?? []
    return sources.map((entry) => ({
      ...entry, source_name: toTitleCase(entry.source_name),
      image: connected.find(({ source }) => source?.name === entry.source_name)?.source?.large_image,
    }))
  }
  // If the page was opened directly, the sources with their pictures haven't been loaded yet.
  if (!dodirUPIService.dataModel.sources) {
    void dodirUPIService.getDodirUPISources().then(() => vm.wellnessSources.load(), () => {})
  }
  async function selectPrimaryDevice() {
    const sources = vm.wellnessSources.data ?? []
    if (sources.length < 2) return
    const id = await modalService.open<number>({
      templateUrl: templateUrls.selectPrimaryDevicePicker, resolve: { sources },
    }).result.catch(() => undefined)
    if (!id) return
    await vm.choosing.send(() => myHealthService.setPrimaryDevice(id), () => {
      loadAgain()
      // The new source's readings are at the top of the page.
      scrollTo({ top: 0 })
    })
  }
  function loadAgain() {
    void vm.readings.load()
    void vm.wellnessSources.load()
  }
  // The overview reloads when sources or readings have changed, so reload this page, too.
  watch(() => screen.overview?.data, loadAgain)

  function showDataPoints() {
    void openPage('my_fitness_detail', { view }, { wayBack: { activeView: view }, reload: true })
  }

  /** Links may open a dialog over the readings. */
  function followLink() {
    const isAsked = (name: string) => String(params[name]) === 'true'
    if (isAsked('isOpenAddDataPointModal') && mayAdd) void screen.addDataPoint(view)
    else if (isAsked('isShowAllDataModal')) {
      modalService.open({
        templateUrl: templateUrls.showAllDataModal, controller: 'ShowAllDataModalCtrl', resolve: { activeView: view },
      }).result.catch(screen.forgetLink)
    } else if (isAsked('isAddHealthData')) screen.healthData()
  }
  // Only once: later answers must neither reset the chosen unit nor reopen the dialog.
  watch(() => vm.readings.data, (data) => {
    vm.unit = unitOf(data!.answer.unit) === 'Celsius' ? 'Celsius' : 'Farenheit'
    followLink()
  }, { once: true })
  return vm
}
export type WellnessDetailCtrl = ReturnType<typeof WellnessDetailCtrl>
