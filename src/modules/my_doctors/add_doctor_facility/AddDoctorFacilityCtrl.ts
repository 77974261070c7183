/*
 * Builds the view model for a form that takes a provider's name and zip code and hands them to the
 * suggestion page. The entries start from the `doctorFacilityData` parameter, and `next` writes
 * them back there before it opens the next page. The zip code can also come from the device's
 * position or from the member's profile. Those answers arrive late, so they are checked against
 * what the field holds by then.
 */
import { computed, reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { latest } from '@/core/latest'
import { noteInAddress } from '@/core/noteInAddress'
import { leadBack, openPage } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { titlePage } from '@/core/titlePage'
import { useForm } from '@/shared/forms/useForm'

const {
  DOCTOR_TEXT, FACILITY_TEXT, GEOLOCATION_TURNED_OFF_ERROR_CODE, LOCATION_CONSTANTS: { ZIPCODE_ID },
} = OV_CONSTANTS

/** Asks for the name and zip code of a provider to add, and searches for similar ones first. */
export function AddDoctorFacilityCtrl(
  { commonUtils, googleMapsService, locationFactory, mixPanelService, profileService }: Services, { params }: ScreenInputs,
) {
  titlePage(() => translate('Find a Provider'))
  const newest = latest()
  const doctorTerm = commonUtils.getDoctorTerm()
  const known = commonUtils.decodeParams(params.doctorFacilityData) as Record<string, string | undefined>
  // A parameter from the address is text, and the text 'false' would count as true. So 'true' and
  // `true` give true, while 'false', an empty text and a missing parameter give false.
  const doctorsOnly = !!params.doctorsOnly && params.doctorsOnly !== 'false'
  // `isDoctor` refers to `vm` before it is assigned, which works because a computed value is
  // evaluated only when it is read. `doctorsOnly` overrides a choice from the address. With
  // neither, `choice` is undefined and `isDoctor` is false.
  const vm = reactive({
    form: useForm(), doctorTerm, doctorsOnly,
    choices: [{ value: DOCTOR_TEXT, display_text: doctorTerm }, { value: FACILITY_TEXT, display_text: translate('Facility') }],
    choice: doctorsOnly ? DOCTOR_TEXT : known.doctor_facility_choice,
    isDoctor: computed((): boolean => vm.choice === DOCTOR_TEXT),
    first_name: known.first_name ?? '', last_name: known.last_name ?? '', name: known.name ?? '', zipcode: known.zipcode ?? '',
    track, useLocation, next, goBack,
    help: () => {
      track('Clicked ?')
      commonUtils.openNeedAssistanceModal('My Health - ')
    },
  })

  function track(action: string) { mixPanelService.trackEvent(`My Health - Find a Provider - ${action}`) }

  function useLocation() {
    // The field's value when the lookup starts. If it was empty and the member types '10001'
    // during the lookup, a '94105' found afterwards is dropped, as the field no longer equals this
    // value.
    const before = vm.zipcode
    // Keep a zip code that was typed meanwhile.
    const fill = (zipcode?: string) => { if (zipcode && vm.zipcode === before) vm.zipcode = zipcode }
    // Errors follow the same rule, so a late failure doesn't mark a zip code that the member has
    // typed since.
    const fail = (text: string) => { if (vm.zipcode === before) vm.form.setError('zipcode', translate(text)) }
    // Fills the field only if it is empty, and uses the first five characters: '94105-1234'
    // becomes '94105'. If the profile can't be read, the field stays as it is and no error shows.
    const useOwn = () => { newest(profileService.getProfile()).then(({ zipcode }) => { vm.zipcode ||= zipcode?.slice(0, 5) ?? '' }, () => {}) }
    vm.form.setError('zipcode', '')
    // Mark the field as touched, so that it shows as required if no zip code is found.
    vm.form.fields.zipcode!.touched = true
    // Turns three callbacks into one promise: it resolves with a position, resolves with
    // `undefined` through the third callback, or rejects with an error whose `code` is read below.
    const position = newest(new Promise<GeolocationPosition | undefined>((found, refused) =>
      locationFactory.getLocation(found, refused, () => found(undefined), { isPatient: true })))
    // Both handlers go to the same `then`, so the second one gets only failures to find the
    // position. A failed zip code lookup has its own handler.
    position.then((here) => {
      if (!here) return useOwn()
      track('Clicked Location Pin')
      newest(googleMapsService.getZipCodeFromLatLong(here.coords.latitude, here.coords.longitude)).then(({ zipcode }) => fill(zipcode),
        () => fail('There was some error in retrieving zipcode from your location co-ordinates. Please provide zipcode'))
    }, ({ code }: GeolocationPositionError) => {
      // Here `useOwn` is handed to the modal and not called directly, so the profile's zip code
      // isn't filled in before the modal calls for it.
      if (code === GEOLOCATION_TURNED_OFF_ERROR_CODE) locationFactory.openLocationServicesTurnedOffModal(useOwn, translate('zipcode'))
      else fail('There was some error in retrieving your location co-ordinates. Please provide zipcode')
    })
  }

  async function next() {
    // Read before the wait below, so that `doctorsOnly` and `providerData` describe the same
    // choice even if the form changes meanwhile.
    const { first_name, isDoctor, last_name, name, zipcode } = vm
    // Only the names that belong to the choice are kept. A facility name typed before switching to
    // a doctor is therefore missing after "Back".
    const providerData = commonUtils.encodeParams({
      locationSelect: { id: ZIPCODE_ID }, zipcode, doctor_facility_choice: vm.choice, only_facility_data: !isDoctor,
      ...isDoctor ? { first_name, last_name } : { name },
    })
    // Note the entries in the address, so that "Back" restores them.
    await noteInAddress({ doctorFacilityData: providerData })
    void openPage('add_doctor_suggestion', { isAddingDoctor: true, doctorsOnly: isDoctor || null, providerData })
  }
  function goBack() { void leadBack('doctors_list') }

  return vm
}
export type AddDoctorFacilityCtrl = ReturnType<typeof AddDoctorFacilityCtrl>
