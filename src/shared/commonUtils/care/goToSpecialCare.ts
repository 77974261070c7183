import { OV_CONSTANTS } from '@/core/constants'
import { latestTarget } from '@/core/guard/wantedPage'
import { latest } from '@/core/latest'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { router } from '@/core/router'
import { isCalled } from '@/core/texts/isCalled'
import { encodeParams } from '@/core/wayBack'
import type { ProviderSearchQuery } from './providerSearchQuery'

const { mainMenuKeys, ROUTE_STATES: { FIND_A_DOCTOR }, specialities } = OV_CONSTANTS

/** By menu entry: what to search for, and the speciality of the providers who offer it. */
const KINDS: Record<string, { query: ProviderSearchQuery, speciality?: string }> = {
  [mainMenuKeys.urgentCare]: { query: { isUrgentCare: true }, speciality: specialities.urgentCare },
  [mainMenuKeys.emergencyCare]: { query: { isEmergencyCare: true }, speciality: specialities.emergencyCare },
  [mainMenuKeys.primaryCare]: { query: { isPrimaryCare: true }, speciality: specialities.primaryCare },
  [mainMenuKeys.adultVaccine]: { query: { isAdultVaccine: true, search: '' } },
  [mainMenuKeys.covidProvider]: { query: { isCovidProvider: true, search: '' } },
}

const newest = latest()

/** Opens the provider search for one kind of care, unless the member has gone elsewhere meanwhile. */
export async function goToSpecialCare(mainMenuKey: string, extra: ProviderSearchQuery = {}): Promise<void> {
  const { query = {}, speciality } = KINDS[mainMenuKey] ?? {}
  const from = latestTarget
  const { specialties = [], popularSpecialties = [] } = await newest(Orvia.services.doctorsService.getSpecialties()) ?? {}
  if (latestTarget !== from) return
  const found = speciality && [...specialties, ...popularSpecialties].find(({ name }) => isCalled(name, speciality))
  const providerData = encodeParams({
    ...extra, ...query, ...found && { specialities: [found.id], specialityName: speciality },
  })

  const { current, params: { params } } = router.globals
  // A search that is already open keeps its way back.
  if (current.name === FIND_A_DOCTOR) void leaveFor(FIND_A_DOCTOR, { providerData, params }, { reload: true })
  else void openPage(FIND_A_DOCTOR, { providerData }, { endsFlow: true, reload: true })
}

/** The query of `goToSpecialCare`, as filters for a search that is already open. */
export function getSpecialCareFormData(mainMenuKey: string): ProviderSearchQuery {
  const { urgentCare, emergencyCare, primaryCare } = mainMenuKeys
  if (![urgentCare, emergencyCare, primaryCare].includes(mainMenuKey)) return {}
  const { query, speciality } = KINDS[mainMenuKey]!
  const found = Orvia.services.doctorsService.specialities?.find(({ name }) => isCalled(name, speciality!))
  return {
    ...query, ...mainMenuKey !== primaryCare && { only_facility_data: true },
    ...found && { specialities: [found.id], specialityName: speciality },
  }
}
