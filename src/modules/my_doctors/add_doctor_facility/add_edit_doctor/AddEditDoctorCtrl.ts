/*
 * Sets up the form for a provider entered by hand and defines how it is loaded and saved, while
 * `handWrittenForm` runs it. With a `doctorId` it edits that record; otherwise it adds one,
 * starting from the name and zip code in the parameters. An edit ends at the profile. An addition
 * ends in a success modal or, if another screen waits for a provider, hands the new one to it.
 */
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { startOfFlow } from '@/core/wayBack'
import type { DoctorForm, ProviderRecord } from '@/shared/records/providerRecords'
import { handProvider } from '../../pickProvider'
import { emptyEntry, fromAddress, handWrittenForm, toBody } from '../handWritten'
import type { HandWritten } from '../handWritten'

/**
 * The names matter beyond this form: `toBody` copies all fields except the phone and the
 * specialities into the request unchanged.
 */
interface Entry extends HandWritten { first_name: string, last_name: string, practice_name: string }

/** Adds a provider whom the search doesn't know, or edits one. */
export function AddEditDoctorCtrl(
  { commonUtils, doctorFactory, doctorsService, mixPanelService }: Services, { data = {}, params }: ScreenInputs & { data?: Record<string, unknown> },
) {
  const id = params.doctorId as number | undefined
  const doctorTerm = commonUtils.getDoctorTerm()
  const title = translate(id ? 'Edit [[doctorTerm]]' : 'Add [[doctorTerm]]', { doctorTerm })
  titlePage(() => title)
  // Gives each field a value until `load` answers. For an addition, `load` returns just three
  // fields, and the others stay empty.
  const entry: Entry = { ...emptyEntry(), first_name: '', last_name: '', practice_name: '' }
  // Turns a record into form fields, for the first load and for the fresh look before an edit is
  // sent. Both must use it, or the comparison between them would report differences that nobody
  // made. Only the first practice location is read.
  const entryOf = ({ practice_locations, specialities, user }: ProviderRecord): Entry => ({
    first_name: user.first_name ?? '', last_name: user.last_name ?? '', practice_name: practice_locations?.[0]?.practice ?? '',
    ...fromAddress(practice_locations?.[0]?.address, specialities),
  })
  const form = handWrittenForm({
    key: 'doctor_form_data', entry, event: 'My Health - Add Doctor - ', data, isEdit: !!id,
    async load(): Promise<Partial<Entry>> {
      if (!id) {
        const { doctorFirstName = '', doctorLastName = '', zipcode = '' } = params as Partial<Record<string, string>>
        return { first_name: doctorFirstName, last_name: doctorLastName, zipcode }
      }
      // Load without a search position, which would put another office first.
      return entryOf(await doctorsService.doctorProfile(id))
    },
    failure: () => id
      ? translateMarkup('An error occurred while updating doctor. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
      : translateMarkup('An error occurred while adding [[doctorTerm]]. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].', { doctorTerm }),
    save(saving, written, newest) {
      if (id) {
        // Reads the record again, so that `newest` can merge the entry with changes made
        // elsewhere. This happens inside the function given to `send`, so a failed read rejects
        // the same promise as a failed save.
        const look = () => doctorsService.doctorProfile(id).then(entryOf)
        return saving.send(async () => doctorsService.editDoctor(id, toBody(await newest(look)) as DoctorForm), () => showProfile(id), {
          success: translate('Changes saved'),
        })
      }
      // Built once, so that the request, the correction and the comparison in `found` share the
      // same values. The phone '2025550123' becomes '+12025550123', and the specialities become
      // ids as text.
      const body = toBody(written) as DoctorForm
      /** The member's providers of this name before saving. If the answer is lost, a comparison shows whether one was added. */
      const own = additions(() => doctorsService.findOwn<ProviderRecord>({ search: written.last_name, physician_data_only: true }))
      // The existing providers must be read before the addition goes out. Read afterwards, the
      // list could already contain the new one, and the comparison would find nothing added.
      return saving.send(() => own.isRead().then(() => doctorsService.addDoctor(body)), added, {
        success: translate('[[name]] has been added', { name: `${written.first_name} ${written.last_name}` }),
        entry: body, correct: (saved) => doctorsService.editDoctor(saved.id, body),
        // The search above uses the last name alone, so relatives in one practice could match. The
        // first name and the phone of the first location narrow it down.
        found: () => own.find((doctors) => doctors.filter(({ practice_locations, user: { first_name, last_name } }) =>
          isAlike({ first_name, last_name, phone: practice_locations?.[0]?.address?.phone }, body))),
      })
    },
  })
  // Assigned after the form is set up, which is early enough because the callbacks above call it
  // only after a save.
  const showProfile = (doctorId: number) => { void openPage('doctor_profile', { doctorId }, { replace: true, wayBack: { back: 'doctors_list' } }) }

  /** Hands the new provider to the screen that waits for one, if any. */
  function added({ id: doctorId, user }: ProviderRecord) {
    // Must come before the steps below that lead away; otherwise `handWrittenForm` would ask about
    // leaving a changed form.
    form.isSaved = true
    const waiting = startOfFlow()
    if (!waiting) {
      return commonUtils.openFacilityCreateSuccessModal(user.full_name, doctorTerm, () => showProfile(doctorId))
    }
    handProvider({ id: doctorId, user }, waiting, { replace: true })
    doctorFactory.updateDoctorCookieData(waiting.finalSuccessState!, doctorId)
  }

  if (!id) mixPanelService.trackEvent('Add Doctor', { type: 'click' })
  // An addition needs all three parameters; if one is missing or empty, the member is led back to
  // the list. The function still runs on and returns the view model, so the view has something to
  // show until the page changes.
  if (!id && !(params.doctorFirstName && params.doctorLastName && params.zipcode)) {
    void leadBack('doctors_list', {}, { further: true, replace: true })
  }
  // `form.entry` is the reactive proxy of the plain `entry` above. Changes made directly to the
  // plain object wouldn't update the view.
  return {
    form, title, entry: form.entry as Entry, isEdit: !!id,
    help: () => commonUtils.openNeedAssistanceModal('My Health - '),
  }
}
export type AddEditDoctorCtrl = ReturnType<typeof AddEditDoctorCtrl>
