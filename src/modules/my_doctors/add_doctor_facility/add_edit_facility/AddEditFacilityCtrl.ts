import { reactive } from 'vue'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import type { FacilityForm, FacilityRecord, FilterChoice } from '../../providerRecords'
import { emptyEntry, fromAddress, handWrittenForm, toBody } from '../handWritten'
import type { HandWritten } from '../handWritten'

interface Entry extends HandWritten { name: string, facilityType?: number }

/** A facility that the search doesn't know, written by hand. */
export function AddEditFacilityCtrl(
  { commonUtils, doctorsService }: Services, { data = {}, params }: ScreenInputs & { data?: Record<string, unknown> },
) {
  const id = Number(params.facilityId) || undefined
  const types = reactive<FilterChoice[]>([])
  const loadTypes = async () => {
    const all = await doctorsService.getProviderSubTypes(true)
    types.splice(0, types.length, ...all[commonUtils.getCurrentLanguageCode()] ?? all.en ?? [])
  }
  const entry: Entry = { ...emptyEntry(), name: '' }
  const form = handWrittenForm({
    key: 'facility_edit_form_data', entry, event: 'My Health - Add Facility - ', previousState: params.previousState, data,
    async load(): Promise<Partial<Entry>> {
      await typesLoaded
      if (!id) return { name: (params.facilityName as string | null) ?? '', zipcode: (params.zipcode as string | null) ?? '' }
      const handed = data.facilityData as FacilityRecord | null
      const { name, practice_locations: [place] = [], provider_sub_type_name, specialities } =
        handed?.id === id ? handed : await doctorsService.facilityDetail(id)
      return { name, facilityType: types.find((type) => type.name === provider_sub_type_name)?.id as number | undefined, ...fromAddress(place, specialities) }
    },
    failure: 'An error occurred while updating facility.',
    async save({ facilityType, ...written }) {
      const body = { ...toBody(written), facilityType, provider_sub_type: facilityType } as unknown as FacilityForm
      if (id) {
        await doctorsService.editFacility(id, body)
        return commonUtils.doubleBackToState(params.params, 'doctors_list')
      }
      const { id: facilityId } = await doctorsService.addFacility(body)
      commonUtils.openFacilityCreateSuccessModal(written.name, translate('facility'), () => {
        void commonUtils.goToState('facility_profile', { facilityId }, 'doctors_list')
      })
    },
  })
  const typesLoaded = loadTypes()
  typesLoaded.catch(() => {})

  return {
    form, entry: form.entry as Entry, types, isEdit: !!id,
    title: translate(id ? 'Edit Facility' : 'Add Facility'),
    goBack: () => { void commonUtils.goBackToState(params.params, 'doctors_list') },
    help: () => commonUtils.openNeedAssistanceModal('My Health - '),
  }
}
export type AddEditFacilityCtrl = ReturnType<typeof AddEditFacilityCtrl>
