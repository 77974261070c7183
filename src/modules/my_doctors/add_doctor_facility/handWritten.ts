import { reactive } from 'vue'
import { latest } from '@/core/latest'
import { Orvia } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { translateMarkup } from '@/core/texts/markup'
import type { Markup } from '@/core/texts/markup'
import type { StateOption } from '@/modules/login/accountsService'
import { showRefusals } from '@/shared/forms/showRefusals'
import { useForm } from '@/shared/forms/useForm'
import type { ProviderAddress, Speciality } from '../providerRecords'

const PICKER = 'select_speciality'
const COUNTRY = '+1'

/** What the forms for providers and for facilities have in common. */
export interface HandWritten {
  address_line_1: string
  address_line_2: string
  city: string
  state: string
  zipcode: string
  /** Ten digits. */
  phone: string
  specialities: Speciality[]
}
export const emptyEntry = (): HandWritten =>
  ({ address_line_1: '', address_line_2: '', city: '', state: '', zipcode: '', phone: '', specialities: [] })

/** The server sends and wants numbers with their country. */
export const toTenDigits = (phone = '') => phone.startsWith(COUNTRY) ? phone.slice(COUNTRY.length) : phone

export function fromAddress(address: ProviderAddress = {} as ProviderAddress, specialities: Speciality[] = []): HandWritten {
  const { address_line_1, address_line_2, city, phone, state, zipcode } = address
  return {
    address_line_1: address_line_1 ?? '', address_line_2: address_line_2 ?? '', city: city ?? '', zipcode: zipcode ?? '',
    phone: toTenDigits(phone),
    state: state ?? '', specialities: specialities.map(({ id, name }) => ({ id, name })),
  }
}
export const toBody = ({ phone, specialities, ...entry }: HandWritten) =>
  ({ ...entry, phone: COUNTRY + phone, specialities: specialities.map(({ id }) => String(id)) })

interface Setting<Entry> {
  /** Keeps the form while its specialities are chosen on a screen of their own. */
  key: string
  entry: Entry
  event: string
  previousState: unknown
  data: Record<string, unknown>
  load(): Promise<Partial<Entry> | undefined>
  /** What went wrong, in words. */
  failure: string
  failureValues?: Record<string, unknown>
  save(entry: Entry): Promise<unknown>
}

export function handWrittenForm<Entry extends HandWritten>(setting: Setting<Entry>) {
  const { accountsService, commonUtils, mixPanelService } = Orvia.services
  const newest = latest()
  const newestZip = latest()
  const vm = reactive({
    form: useForm(),
    entry: setting.entry as HandWritten,
    states: [] as StateOption[],
    isLoading: true,
    error: undefined as string | Markup | undefined,
    track: (action: string) => mixPanelService.trackEvent(setting.event + action),
    findCity, pickSpecialities, submit,
  })

  async function start() {
    vm.states = await newest(accountsService.getStateOptions().catch(() => []))
    const kept = setting.previousState === PICKER ? localStorage.getItem(setting.key) : null
    localStorage.removeItem(setting.key)
    if (kept) {
      const { selectedSpecialties } = setting.data
      Object.assign(vm.entry, JSON.parse(kept), selectedSpecialties && { specialities: Object.values(selectedSpecialties) })
    } else {
      try {
        Object.assign(vm.entry, await newest(setting.load()))
      } catch {
        vm.error = translateMarkup('An error occurred while fetching data. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
      }
      if (!vm.entry.city) void findCity()
    }
    vm.isLoading = false
  }

  async function findCity() {
    const { zipcode } = vm.entry
    if (zipcode.length !== 5) return
    const found = await newestZip(commonUtils.getCityStateFromZipcode(zipcode).catch(() => undefined))
    if (!found) return
    vm.entry.city = found.city
    if (found.state) vm.entry.state = found.state.value
  }

  function pickSpecialities() {
    vm.track('Clicked Specialty')
    localStorage.setItem(setting.key, JSON.stringify(vm.entry))
    const { current, params } = router.globals
    void commonUtils.goToState(PICKER, {
      nextState: current.name, multiSelect: true, allowEmpty: true, specialityList: vm.entry.specialities.map(({ id }) => String(id)),
    }, current.name, params)
  }

  async function submit() {
    vm.error = undefined
    try {
      await setting.save(vm.entry as Entry)
    } catch (error) {
      // What belongs to no field is wrong with the address.
      const refusal = showRefusals(vm.form, error)
      if (refusal) vm.form.setError('zipcode', refusal)
      else if ((error as ApiError).status !== 400) {
        vm.error = translateMarkup(
          `${setting.failure} [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].`, setting.failureValues)
      }
    }
  }

  void start()
  return vm
}
