import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { countsAsSeen } from '@/core/guard/countsAsSeen'
import { isSameId } from '@/core/isSameId'
import { leadBack } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sendQuietly } from '@/core/sending/sending'
import { numberOf } from '@/core/texts/numberOf'
import { translate } from '@/core/texts/texts'
import type { LabTest } from './lab'
import { isHealthyResult, isSameResult, labDay, labItem, measured, newestFirst, placeOf } from './labList'

/** Ends of the graph. Values beyond the given ends still fit, with a margin of a tenth. */
export function yRange({ graph_high, graph_low }: LabTest, values: number[]) {
  const [low, high, min, max] = [numberOf(graph_low)!, numberOf(graph_high)!, Math.min(...values), Math.max(...values)]
  return {
    low: low < min ? low : min - Math.abs(min) / 10,
    high: high > max ? high : max + Math.abs(max) / 10,
  }
}

/** One lab test with all its results. They count as seen once the member has opened it. */
export function LabDetailCtrl({ dynamicSettingsService, myHealthService, orviaValues }: Services, { params }: ScreenInputs) {
  const { rootScope } = Orvia
  const report = params.report as LabTest | undefined
  // `report` is only kept in memory, so a reload leads back to the list.
  if (!report?.test_results) {
    void leadBack('labs', {}, { replace: true })
    return { report: undefined }
  }

  const results = newestFirst(report.test_results, report.most_recent_value)
  const item = labItem(report)
  const points = results.filter(({ result_date, value }) => result_date && placeOf(value) !== undefined).map((result) => ({
    date: labDay(result.result_date, OV_CONSTANTS.ISO_DATE_FORMAT), value: placeOf(result.value)!, written: String(result.value),
    unit: measured(result.value) && report.unit, isBad: isHealthyResult(result, report) === false,
  }))
  const hasGraph = placeOf(item.value) !== undefined && !item.isReferenceRangeEmpty && points.length > 0
  Object.assign(rootScope, { pageTitle: `${translate('Labs')} - ${report.name}`, headerTitle: report.name })

  const vm = reactive({
    report, results, item,
    /** True until the client's settings are known. */
    hidesPhysicians: true,
    graph: hasGraph ? {
      dateSeries: points.reverse(), rangeMin: numberOf(report.reference_low), rangeMax: numberOf(report.reference_high),
      yRange: yRange(report, points.map(({ value }) => value)),
    } : undefined,
  })

  /** Marks the test as seen in the cached lists, too. In another unit it has results that this page doesn't show, so there it stays new. */
  function markOpenedLabVisited() {
    const { panelResults, testResults } = orviaValues
    for (const lab of [...testResults, ...panelResults.flatMap(({ labs }) => labs)]) {
      const isShown = lab.key === item.key || results.some((one) => isSameResult(one, lab))
      if (!isSameId(lab.id, report!.id) || !isShown) continue
      lab.recent = false
      for (const result of lab.report.test_results) result.visited = true
    }
    for (const panel of panelResults) panel.recent = panel.labs.some(({ recent }) => recent)
  }

  dynamicSettingsService.clientFeatures().then(({ labs }) => !!labs?.hide_physicians, () => false)
    .then((hides) => { vm.hidesPhysicians = hides })
  if (countsAsSeen() && results.some(({ visited }) => visited === false)) {
    sendQuietly(myHealthService.markLabsVisited(report.id).then(markOpenedLabVisited))
  }
  return vm
}
export type LabDetailCtrl = Exclude<ReturnType<typeof LabDetailCtrl>, { report: undefined }>
