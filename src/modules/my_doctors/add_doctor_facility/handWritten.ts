import { reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { backBySteps } from '@/core/backBySteps'
import { loading } from '@/core/loading/loading'
import { leadBack, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { router } from '@/core/router'
import { overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import type { LostTries, Sending } from '@/core/sending/sending'
import { inTab } from '@/core/storage/stored'
import type { Markup } from '@/core/texts/markup'
import { plainText } from '@/core/texts/plainText'
import { useForm } from '@/shared/forms/useForm'
import type { ProviderAddress, Speciality } from '@/shared/records/providerRecords'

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

/** The server's phone numbers include the country code. */
export const toTenDigits = (phone?: string | null) => phone?.startsWith(COUNTRY) ? phone.slice(COUNTRY.length) : phone ?? ''

export function fromAddress(address?: ProviderAddress | null, specialities?: Speciality[] | null): HandWritten {
  const { address_line_1, address_line_2, city, phone, state, zipcode } = address ?? {} as ProviderAddress
  return {
    address_line_1: address_line_1 ?? '', address_line_2: address_line_2 ?? '', city: city ?? '', zipcode: zipcode ?? '',
    phone: toTenDigits(phone),
    state: state ?? '', specialities: recordsOf(specialities).map(({ id, name }) => ({ id, name })),
  }
}
export const toBody = ({ phone, specialities, ...entry }: HandWritten) =>
  ({ ...entry, phone: COUNTRY + phone, specialities: specialities.map(({ id }) => String(id)) })

interface Setting<Entry> {
  /** Storage key of the form while the member picks specialities on another screen. */
  key: string
  entry: Entry
  event: string
  data: Record<string, unknown>
  isEdit: boolean
  load(): Promise<Partial<Entry>>
  failure(): Markup
  /** For edits, `newest` merges the entry with changes made elsewhere. */
  save(saving: Sending, entry: Entry, newest: (look: () => Promise<Entry>) => Promise<Entry>): Promise<void>
}

const ADDRESS = ['address_line_1', 'address_line_2', 'city', 'state', 'zipcode']

/** Attempts to save whose answers were lost. They are kept while the member picks specialities. */
let lost: LostTries = new Map()
const isHalfFilled = inTab<boolean>('hand_written_half_filled')
/** Whether a half-filled form waits while the picker is open. The picker then asks before members leave for another page. */
export const waitsHalfFilled = () => !!isHalfFilled.get()

export function handWrittenForm<Entry extends HandWritten>(setting: Setting<Entry>) {
  const { accountsService, commonUtils, mixPanelService } = Orvia.services
  const waiting = inTab<{ entry: HandWritten, before: HandWritten[] }>(setting.key)
  const { entry: kept, before = [] } = (Orvia.rootScope.latestStateParams?.fromState.name === PICKER && waiting.get()) || {}
  waiting.remove()
  if (!kept) {
    lost = new Map()
    isHalfFilled.remove()
  }
  /** Whether the form was changed before the picker opened: `form.dirty` doesn't know. */
  let hasMore = !!kept && waitsHalfFilled()

  const form = useForm()
  const vm = reactive({
    form,
    entry: setting.entry as HandWritten,
    states: loading(async () => {
      const states = await accountsService.getStateOptions()
      const known = await setting.load()
      if (!kept) before.push({ ...vm.entry, ...known })
      Object.assign(vm.entry, known, kept, kept && picked())
      if (!vm.entry.city) void findCity()
      return states
    }),
    saving: sending(setting.failure, {
      lost,
      // Errors without a field are about the address, so they show at the zip code.
      form: {
        get fields() { return { ...form.fields, '': true } },
        get lateChanges() { return form.lateChanges },
        setError: (name, text) => form.setError(name || 'zipcode', plainText(text)),
      },
    }),
    isSaved: false,
    track: (action: string) => mixPanelService.trackEvent(setting.event + action),
    findCity, pickSpecialities,
    submit() {
      const entry = { ...vm.entry } as Entry
      return setting.save(vm.saving, entry, (look) => overNewest(before as Entry[], entry, look, [ADDRESS]))
    },
    goBack,
  })
  const leaving = askToLeave(() => !vm.isSaved && (form.dirty || hasMore))

  function goBack() { void leaving(() => leadBack('doctors_list', {}, { replace: setting.isEdit })) }
  // A profile and its form replace each other in the history, so "Back" never opens an outdated profile.
  backBySteps(() => !setting.isEdit, goBack)

  /** Takes the picker's choice out of the route's `data`. */
  function picked() {
    const { selectedSpecialties } = setting.data
    setting.data.selectedSpecialties = null
    if (!selectedSpecialties) return undefined
    const before = kept!.specialities
    const specialities = Object.values(selectedSpecialties as Record<number, Speciality>).map((one) => before.find(({ id }) => id === one.id) ?? one)
    hasMore ||= specialities.length !== before.length || specialities.some((one) => !before.includes(one))
    return { specialities }
  }

  async function findCity() {
    const { city, state, zipcode } = vm.entry
    if (zipcode.length !== 5) return
    const found = await commonUtils.getCityStateFromZipcode(zipcode).catch(() => undefined)
    // The zip code may have grown to nine digits meanwhile.
    if (!found || !vm.entry.zipcode.startsWith(zipcode)) return
    // Keep a city or state that was typed meanwhile, and a typed city if the zip code has none.
    if (vm.entry.city === city && (found.city || !form.fields.city?.dirty)) vm.entry.city = found.city
    if (found.state && vm.entry.state === state) vm.entry.state = found.state.value
  }

  function pickSpecialities() {
    // Don't open the picker while the form is being sent: back from it, members could send the form twice.
    if (vm.saving.isSending) return
    vm.track('Clicked Specialty')
    waiting.set({ entry: vm.entry, before })
    isHalfFilled.set(form.dirty || hasMore)
    void openPage(PICKER, {
      nextState: router.globals.current.name, multiSelect: true, allowEmpty: true, specialityList: vm.entry.specialities.map(({ id }) => String(id)),
    }, { replace: true })
  }
  return vm
}
