/*
 * Runs the form for one vaccine dose, new or stored, with an optional picture of the card.
 * `fieldsOf` turns a stored dose into form fields and `bodyOf` turns fields into a request, so the
 * state at opening, the member's entries and the newest stored state reach `overNewest` in the
 * same shape. `save` then adds the dose or updates the stored one, and closes the dialog on
 * success. The methods share `vm`, which holds the fields and both forms of the picture.
 */
import { computed, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { isSameId } from '@/core/isSameId'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { refusalsOf } from '@/core/rest/refusals'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import { fromUTC } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import type { Dose, ImmunizationChoice } from '@/modules/my_health/clinicalSummaryService'
import type { ImmunizationDose } from '@/modules/my_health/connected_health/dodirUPIService'
import { getDateConfig } from '@/shared/commonUtils/dates/getDateConfig'
import { openCropperModal } from '@/shared/commonUtils/files/openCropperModal'
import { useForm } from '@/shared/forms/useForm'

interface Inputs {
  /** Missing for a new dose. If the answer to saving a new dose is lost, `categories` is used to look for it. */
  doseInfo?: ImmunizationDose
  /**
   * Without it, `findNewest` gives undefined, and a new dose is sent without the lookup for lost
   * answers.
   */
  categories?: number
  immunizationChoices?: ImmunizationChoice[]
  armChoices?: unknown[]
  /** Date of the dose before. */
  minDate?: string
  mixPanelEvent?: string
  doseIndex?: number
  modalInstance: ModalInstance
}
const { IMAGE_HEIGHT, IMAGE_WIDTH, ISO_DATETIME_FORMAT, settings: { BAD_REQUEST } } = OV_CONSTANTS

/** Form for one dose on the vaccine card. */
export function DoseInformationModalCtrl(
  { clinicalSummaryService, dodirUPIService, IdCardsService, mixPanelService }: Services,
  { armChoices = [], categories, doseIndex = 1, doseInfo, immunizationChoices = [], minDate, mixPanelEvent = '', modalInstance }: Inputs,
) {
  const card = doseInfo?.card
  const event = `${mixPanelEvent} Dose Entry - `

  // A new dose starts with the first vaccine offered. A stored dose keeps its own, even if it has
  // none.
  const fieldsOf = (dose?: ImmunizationDose) => ({
    date: fromUTC(dose?.date), location: dose?.physician_location ?? '', lot: dose?.lot_number ?? '', arm: dose?.arm ?? undefined,
    vaccine: dose ? dose.immunization?.immunization_id : immunizationChoices[0]?.id, wantsReminder: !!dose?.reminder_needed_for_next_dose,
  })

  /** The dose's own vaccine may no longer be offered. Then only its id is known. */
  const own = doseInfo?.immunization?.immunization_id
  // With 7 stored and only 1 and 2 offered, the choices get a third entry, 'Other (7)', so the
  // form can still show and send it.
  const isUnlisted = !!own && !immunizationChoices.some(({ id }) => isSameId(id, own))

  const form = useForm()
  // With a `minDate`, the first day allowed is the one after it: a previous dose on May 3 allows
  // May 4 at the earliest.
  const vm = reactive({
    form, mayChange: mayChange('immunization'), doseIndex, armChoices, isNoPicture: undefined as boolean | undefined,
    choices: isUnlisted ? [...immunizationChoices, { id: own, name: `${translate('Other')} (${own})` }] : immunizationChoices,
    dates: getDateConfig({ maxDate: moment(), ...minDate && { minDate: fromUTC(minDate)!.add(1, 'day') } }),
    ...fieldsOf(doseInfo), picture: card?.front_image, newPicture: undefined as string | undefined,
    saving: sending(() => translate('Your vaccine details could not be saved. Please try again.'), {
      form, outcomes: {
        // A refusal that names nothing beyond the date or a general error is taken for a duplicate
        // day and shown at the date field. Texts for fields that the form doesn't have are joined
        // and returned, since they have no field to appear at.
        [BAD_REQUEST](error) {
          const { '': _general, date: _date, immunization_dates: _dates, ...others } = refusalsOf(error)
          const refusals = Object.entries(others)
          if (!refusals.length) form.setError('date', translate('A vaccine dose was already entered for this date. Please enter a different date.'))
          return refusals.filter(([field]) => !(field in form.fields)).map(([, text]) => text).join(' ')
        },
      },
    }),
    offersReminder: computed((): boolean => {
      // Only a first dose, one without `minDate`, can offer a reminder. A vaccine with one dose,
      // or with no list of doses, offers none, while one missing from the offered choices does,
      // because its number of doses is unknown.
      const vaccine = immunizationChoices.find(({ id }) => id === vm.vaccine)
      return !minDate && (!vaccine || (vaccine.doses ?? []).length > 1)
    }),
    crossEvent: `${event}Clicked X`, track: (name: string) => mixPanelService.trackEvent(event + name),
    save, takePicture,
    removePicture() {
      // Both must go: a leftover `newPicture` would still be sent. The stored card itself stays
      // until `save` finds `picture` empty.
      Object.assign(vm, { picture: undefined, newPicture: undefined })
      vm.track('Deleted Card Image')
    },
  })

  askToLeave(() => !!vm.newPicture, modalInstance)
  // An error on the date may not hold for the changed details, so remove it.
  watch(() => [vm.vaccine, vm.lot, vm.arm], () => form.setError('date', ''))
  // If the chosen vaccine needs no second dose, drop its reminder. Later doses never offer one, so their value stays.
  watch(() => vm.offersReminder, (isOffered) => { if (!isOffered) vm.wantsReminder = false })

  async function takePicture(file: File) {
    const cropped = await openCropperModal(file, IMAGE_WIDTH / IMAGE_HEIGHT, null, translate('Vaccine Card')).catch(() => undefined)
    // A cancelled or failed crop leaves the previous picture in place.
    if (!cropped) return
    vm.picture = cropped.toDataURL('image/jpeg')
    // `picture` keeps the whole data URL, while the request takes only the base64 part after the
    // prefix.
    vm.newPicture = vm.picture.split('base64,')[1]
    vm.track('Updated Card Image')
  }

  // The date is cut to the start of its day, so two times on the same day give the same text and
  // don't look like a change.
  const bodyOf = ({ arm, date, location, lot, vaccine, wantsReminder }: ReturnType<typeof fieldsOf>) => ({
    immunization: vaccine!, lot_number: lot, arm, reminder_needed_for_next_dose: wantsReminder,
    physician_location: location, date: moment(date).startOf('day').format(ISO_DATETIME_FORMAT),
  })
  // Must be taken before the member can edit, as it is the state that later entries are measured
  // against.
  const before = [bodyOf(vm)]
  async function findNewest(): Promise<typeof before[number] | undefined> {
    const newest = categories && recordsOf(await dodirUPIService.getImmunizationDoses({ categories })).find(({ id }) => id === doseInfo?.id)
    return newest ? bodyOf(fieldsOf(newest)) : undefined
  }

  function save() {
    vm.track('Clicked Submit')
    // True only if a stored image was removed without a new one. A replacement travels with the
    // dose instead, and the card isn't deleted.
    const isCardGone = !!card?.front_image && !vm.picture
    const told = bodyOf(vm)
    // The location is split off so that a new dose can leave it out when it is empty, and the date
    // because a new dose sends it in a list, `immunization_dates`.
    const { date, physician_location, ...rest } = told
    const picture = vm.newPicture && { front_image: vm.newPicture }
    const body: Dose = { ...rest, ...physician_location && { physician_location }, ...picture }
    /** Sends an empty location only if there may be a saved one to clear. */
    const update = (id: number, { physician_location: place, ...newest } = told) => clinicalSummaryService.updateImmunizationDate(String(id), {
      ...newest, ...(place || !doseInfo || before.some((one) => one.physician_location)) && { physician_location: place }, ...picture,
    })
    /**
     * After a lost answer, finds the new dose if it was saved. An older dose of
     * the same day doesn't count: because of it the platform refuses the new one.
     */
    const added = doseInfo || !categories ? undefined : additions(() => dodirUPIService.getImmunizationDoses({ categories }).then(recordsOf))
    // The earlier doses are read before sending, or an older dose couldn't be told from the new
    // one afterwards. For a stored dose, the card is removed last, so a failed update leaves it in
    // place.
    return vm.saving.send<unknown, ImmunizationDose>(async () => {
      await added?.isRead()
      if (!doseInfo) return clinicalSummaryService.addImmunization({ ...body, immunization_dates: [date] })
      await update(doseInfo.id, await overNewest<typeof told | undefined>(before, told, findNewest))
      if (isCardGone) await IdCardsService.removeCard(card.id)
    }, () => modalInstance.dismiss(), {
      success: translate('Changes saved'), ...added && {
        entry: [body, date], correct: ({ id }) => update(id),
        // Lot number and day together identify the dose. The time of day is ignored, so a dose
        // stored with another time on the same day still matches.
        found: () => added.find((doses) => doses.filter(({ date: day, lot_number }) => isAlike(lot_number, body.lot_number) && fromUTC(day)?.isSame(date, 'day'))),
      },
    })
  }
  return vm
}
export type DoseInformationModalCtrl = ReturnType<typeof DoseInformationModalCtrl>
