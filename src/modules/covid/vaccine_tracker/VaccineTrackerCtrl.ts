/*
 * Loads the doses given against COVID-19 together with the vaccines and arms to choose from, and
 * opens a dialog for one dose. The category comes first, as the other requests need its id.
 * `known` keeps what doesn't change, so later loads request just the doses. After the dialog
 * closes, or a running send is done, `reload` drops the old list and loads again. `open` reads the
 * loaded data and must not be called before it is there.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { whenSent } from '@/core/sending/sending'
import { contains } from '@/core/texts/contains'
import { translate } from '@/core/texts/texts'
import type { ImmunizationChoice } from '@/modules/my_health/clinicalSummaryService'
import type { ImmunizationDose } from '@/modules/my_health/connected_health/dodirUPIService'
import { dueDate } from './dueDate'

const { COVID_MIXPANEL_TEXT, templateUrls } = OV_CONSTANTS
const PREFIX = `${COVID_MIXPANEL_TEXT} - Vaccine Tracker - `
/** At least this many rows show. */
const ROWS = 3

export function VaccineTrackerCtrl({ clinicalSummaryService, dodirUPIService, mixPanelService, modalService }: Services) {
  Orvia.rootScope.headerTitle = translate('COVID-19')
  /** Loaded once, as it doesn't change while the page is open. */
  let known: { categories: number, choices: ImmunizationChoice[], arms: unknown[] } | undefined
  async function findCategory() {
    // Matching a part of the name also finds translations such as "Vacunas contra la COVID-19".
    // The first match counts.
    const found = recordsOf(await dodirUPIService.getImmunizationCategories()).find(({ name }) => contains(name, 'COVID'))
    if (!found) throw new Error('There are no vaccinations against COVID-19.')
    return found.id
  }
  async function findVaccines(categories: number) {
    // The doses can be shown without the arms, so a failure there gives an empty list. Without the
    // vaccines the load fails.
    const [choices, arms] = await Promise.all([
      clinicalSummaryService.getImmunizationChoices({ categories }), clinicalSummaryService.getArmChoices().catch(() => [])])
    return { categories, choices: recordsOf(choices), arms }
  }

  const vm = reactive({
    mayChange: mayChange('immunization'),
    doses: loading(async () => {
      const categories = known?.categories ?? await findCategory()
      // On later loads `known` is a plain object, which `Promise.all` passes through without a
      // request.
      const [vaccines, doses] = await Promise.all([known ?? findVaccines(categories), dodirUPIService.getImmunizationDoses({ categories })])
      known = vaccines
      const given = recordsOf(doses)
      // No dose leaves 3 empty rows and two leave 1. With five, 3 - 5 is below 1, so one row still
      // remains for adding a dose.
      return { ...vaccines, given, empty: Math.max(ROWS - given.length, 1), due: dueDate(given, vaccines.choices) }
    }),
    open,
  })

  /** Clears the old list first. Otherwise it would still offer a dose that was just added. */
  function reload() {
    vm.doses.data = undefined
    void vm.doses.load()
  }

  /** Opens the dose at `place`, counted from 0. The place after the last dose adds a new one. */
  function open(place: number) {
    const { arms: armChoices, categories, choices: immunizationChoices, given } = vm.doses.data!
    // At `given.length` this is undefined, which makes the dialog add a dose. The first place has
    // no dose before it, so its `minDate` is undefined too.
    const doseInfo = given[place] as ImmunizationDose | undefined
    mixPanelService.trackEvent(`${PREFIX}Clicked Dose ${place + 1}`)
    modalService.open({
      templateUrl: templateUrls.doseInformationModal, controller: 'DoseInformationModalCtrl', resolve: {
        doseInfo, categories, immunizationChoices, armChoices, minDate: given[place - 1]?.date, mixPanelEvent: PREFIX, doseIndex: place + 1,
      },
    }).result.then(reload, reload)
  }
  whenSent(reload)
  return vm
}
export type VaccineTrackerCtrl = ReturnType<typeof VaccineTrackerCtrl>
