import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import type { BackParams } from '@/shared/commonUtils/navigation/backParams'
import type { DoctorForm, ProviderRecord } from '../../providerRecords'
import { emptyEntry, fromAddress, handWrittenForm, toBody } from '../handWritten'
import type { HandWritten } from '../handWritten'

interface Entry extends HandWritten { first_name: string, last_name: string, practice_name: string }

/** A provider whom the search doesn't know, written by hand. */
export function AddEditDoctorCtrl(
  { commonUtils, doctorFactory, doctorsService }: Services, { data = {}, params }: ScreenInputs & { data?: Record<string, unknown> },
) {
  const id = params.doctorId as number | undefined
  const doctorTerm = commonUtils.getDoctorTerm()
  const entry: Entry = { ...emptyEntry(), first_name: '', last_name: '', practice_name: '' }
  const form = handWrittenForm({
    key: 'doctor_form_data', entry, event: 'My Health - Add Doctor - ', previousState: params.previousState, data,
    async load(): Promise<Partial<Entry>> {
      if (!id) {
        const { doctorFirstName = '', doctorLastName = '', zipcode = '' } = params as Partial<Record<string, string>>
        return { first_name: doctorFirstName, last_name: doctorLastName, zipcode }
      }
      const handed = data.doctorData as ProviderRecord | null
      const { practice_locations: [place] = [], specialities, user } = handed?.id === id ? handed : await doctorsService.doctorProfile(id)
      return {
        first_name: user.first_name ?? '', last_name: user.last_name ?? '', practice_name: place?.practice ?? '',
        ...fromAddress(place?.address, specialities),
      }
    },
    failure: id ? 'An error occurred while updating doctor.' : 'An error occurred while adding [[doctorTerm]].',
    failureValues: { doctorTerm },
    async save(written) {
      const body = toBody(written) as DoctorForm
      if (!id) return added(await doctorsService.addDoctor(body))
      await doctorsService.editDoctor(id, body)
      void commonUtils.goToState('doctor_profile', { doctorId: id }, 'doctors_list')
    },
  })

  /** Whoever waits for a provider gets this one. */
  function added({ id: doctorId, user }: ProviderRecord) {
    const { previousParams, state } = commonUtils.findFinalSuccessState(commonUtils.decodeParams(params.params))
    if (!state) {
      return commonUtils.openFacilityCreateSuccessModal(user.full_name, doctorTerm, () => {
        void commonUtils.goToState('doctor_profile', { doctorId }, 'doctors_list')
      })
    }
    const { back, careNeedId, fromModal, fromTo, memberPharmaceuticalId } = commonUtils.decodeParams(previousParams) as BackParams
    if (careNeedId || fromTo) {
      const { current } = router.globals
      void commonUtils.goToState(
        careNeedId ? 'care_need_detail' : back!, careNeedId ? { careNeedId } : memberPharmaceuticalId ? { memberPharmaceuticalId } : {},
        current.name, { doctorId, fromTo, fromModal, doctorName: user.full_name }, { doctorData: { physician: { id: doctorId, user } } })
    } else void commonUtils.goBackToState(previousParams, 'doctor_profile', { doctorId }, { newDoctorAdded: doctorId })
    doctorFactory.updateDoctorCookieData(state, doctorId)
  }

  if (!id && !(params.doctorFirstName && params.doctorLastName && params.zipcode)) {
    commonUtils.doubleBackToState(params.params, 'doctors_list')
  }
  return {
    form, entry: form.entry as Entry, isEdit: !!id, doctorTerm,
    title: translate(id ? 'Edit [[doctorTerm]]' : 'Add [[doctorTerm]]', { doctorTerm }),
    goBack: () => { void commonUtils.goBackToState(params.params, 'doctors_list') },
    help: () => commonUtils.openNeedAssistanceModal('My Health - '),
  }
}
export type AddEditDoctorCtrl = ReturnType<typeof AddEditDoctorCtrl>
