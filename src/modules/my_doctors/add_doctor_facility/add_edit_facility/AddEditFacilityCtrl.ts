/*
 * Sets up the form for a facility entered by hand, along with the facility types to choose from,
 * while `handWrittenForm` handles loading, sending and leaving. `load` has to fetch the types
 * before the record, because `entryOf` looks up the type's id by its name. With a usable
 * `facilityId` the form edits that facility and ends at the list. Otherwise it adds one and shows
 * a success modal that leads to the new profile.
 */
import { reactive } from 'vue'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import type { FacilityForm, FacilityRecord, FilterChoice } from '@/shared/records/providerRecords'
import { emptyEntry, fromAddress, handWrittenForm, toBody } from '../handWritten'
import type { HandWritten } from '../handWritten'

/**
 * `facilityType` is the id of a type. It is undefined while none is chosen, or if no list has the
 * name in the record.
 */
interface Entry extends HandWritten { name: string, facilityType?: number }

/** Adds a facility that the search doesn't know, or edits one. */
export function AddEditFacilityCtrl(
  { commonUtils, doctorsService }: Services, { data = {}, params }: ScreenInputs & { data?: Record<string, unknown> },
) {
  // The text '42' becomes 42. A missing parameter, 0 and text that isn't a number all become
  // undefined, which makes the form an addition.
  const id = Number(params.facilityId) || undefined
  const title = translate(id ? 'Edit Facility' : 'Add Facility')
  titlePage(() => title)
  // The view holds this very array, so `load` replaces its contents and never the array itself.
  const types = reactive<FilterChoice[]>([])
  const entry: Entry = { ...emptyEntry(), name: '' }
  // The types of all languages, unlike `types`, which has one language for the view. It is empty
  // until `load` fills it, and `entryOf` finds no type before then.
  let allTypes: FilterChoice[] = []
  // A facility's location is itself the address, whereas a doctor's location holds it in
  // `address`.
  const entryOf = ({ name, practice_locations, provider_sub_type_name, specialities }: FacilityRecord): Entry => ({
    // The record may name its type in another language.
    name, facilityType: allTypes.find((one) => one.name === provider_sub_type_name)?.id as number | undefined,
    ...fromAddress(practice_locations?.[0], specialities),
  })
  const form = handWrittenForm({
    key: 'facility_edit_form_data', entry, event: 'My Health - Add Facility - ', data, isEdit: !!id,
    async load(): Promise<Partial<Entry>> {
      const all = await doctorsService.getProviderSubTypes(true)
      // The answer groups the types by language: `{ en: [a], es: [b] }` becomes `[a, b]`.
      allTypes = Object.values(all).flat()
      // Without a list for the current language the English one is used, and without that the
      // choice is empty.
      types.splice(0, types.length, ...all[commonUtils.getCurrentLanguageCode()] ?? all.en ?? [])
      if (!id) return { name: (params.facilityName as string | null) ?? '', zipcode: (params.zipcode as string | null) ?? '' }
      // Load without a search position, which would put another location first.
      return entryOf(await doctorsService.facilityDetail(id))
    },
    failure: () => translateMarkup(
      'An error occurred while updating facility. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].'),
    save(saving, written, newest) {
      // The type's id is sent under two names, `facilityType` and `provider_sub_type`. The cast
      // through `unknown` turns off the compiler's check against `FacilityForm`, so a renamed
      // field wouldn't be reported here.
      const bodyOf = ({ facilityType, ...entered }: Entry) =>
        ({ ...toBody(entered), facilityType, provider_sub_type: facilityType }) as unknown as FacilityForm
      if (id) {
        // The merge works on form fields, so the fresh record passes through `entryOf` first, and
        // the merged entry through `bodyOf` afterwards. `entryOf` relies on the types that `load`
        // has fetched.
        const look = () => doctorsService.facilityDetail(id).then(entryOf)
        return saving.send(async () => doctorsService.editFacility(id, bodyOf(await newest(look))), () => leadBack('doctors_list', {}, { further: true, replace: true }), {
          success: translate('Changes saved'),
        })
      }
      const body = bodyOf(written)
      /** The member's facilities of this name before saving. If the answer is lost, a comparison shows whether one was added. */
      const own = additions(() => doctorsService.findOwn<FacilityRecord>({ search: body.name, practice_data_only: true }))
      // The addition waits until the existing facilities are read, since that list is the baseline
      // for recognizing a new one.
      return saving.send(() => own.isRead().then(() => doctorsService.addFacility(body)), ({ id: facilityId }) => {
        // Set before the modal opens, because its callback leaves the form, which would otherwise
        // ask about unsaved entries.
        form.isSaved = true
        commonUtils.openFacilityCreateSuccessModal(written.name, translate('facility'), () => {
          void openPage('facility_profile', { facilityId }, { replace: true, wayBack: { back: 'doctors_list' } })
        })
      }, {
        success: translate('[[name]] has been added', { name: written.name }),
        entry: body, correct: (saved) => doctorsService.editFacility(saved.id, body),
        // Several facilities can share a name, so the phone of the first location is compared as
        // well.
        found: () => own.find((facilities) => facilities.filter(({ name, practice_locations }) =>
          isAlike({ name, phone: practice_locations?.[0]?.phone }, body))),
      })
    },
  })

  return {
    form, title, entry: form.entry as Entry, types, isEdit: !!id,
    help: () => commonUtils.openNeedAssistanceModal('My Health - '),
  }
}
export type AddEditFacilityCtrl = ReturnType<typeof AddEditFacilityCtrl>
