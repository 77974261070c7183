/*
 * Controls the form that adds an allergy or, if the route has an id, edits or removes one. Loading
 * brings the choices and, for editing, the detail joined with its list entry; a watcher turns them
 * into form values and remembers these as the starting point for saving. `bodyOf` goes the other
 * way, from form values to a request body, and an edit is laid over a fresh read of the allergy.
 * Changes go out through `send`, which tells of the success and leads back to the list.
 */
import { computed, reactive, watch } from 'vue'
import { askToLeave, leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import { refusalOf } from '@/core/rest/refusals'
import type { ScreenInputs } from '@/core/screens'
import { additions } from '@/core/sending/additions'
import { isAlike } from '@/core/sending/isAlike'
import { overNewest } from '@/core/sending/overNewest'
import { sending } from '@/core/sending/sending'
import type { Attempt, Sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { whenBackInFront } from '@/core/whenBackInFront'
import { useForm } from '@/shared/forms/useForm'
import type { Choice } from '@/shared/records/choice'
import { shownName, shownReaction, shownTreatment } from './AllergiesCtrl'
import type { AllergyAddChoices, AllergyBody, AllergyDetail, AllergyEntry, AllergyNameChoice } from './allergiesService'

const { REACTION_OTHER_ID, settings: { NOT_FOUND }, TREATMENT_OTHER_ID } = OV_CONSTANTS

/**
 * The own texts may stay filled in while another choice is selected. `bodyOf` decides by the
 * choice whether they are sent.
 */
interface AllergyForm {
  allergy?: AllergyNameChoice
  name: string
  severity?: Choice
  reactions?: Choice
  otherReaction: string
  treatment?: Choice
  otherTreatment: string
}
/**
 * Fields of the body that depend on each other: an own text has a meaning just beside the choice
 * "Other" it belongs to. Mixing one version's choice with another version's text would contradict
 * itself.
 */
const TOGETHER = [['allergy', 'name'], ['reactions', 'other_reaction'], ['treatment', 'other_treatment']]
const isOwnReaction = ({ reactions }: AllergyForm) => reactions?.id === REACTION_OTHER_ID
const isOwnTreatment = ({ treatment }: AllergyForm) => treatment?.id === TREATMENT_OTHER_ID

/** `entry` is the same allergy from the list. It has the member's own words where the detail has only ids. */
type KnownAllergy = AllergyDetail & { entry?: AllergyEntry }

/** Finds the saved choice by its id or text. `words` that match no choice become the member's own text for "Other". */
function answerOf(choices: Choice[], otherId: number, id?: number | null, own?: string | null, words?: string) {
  const byId = (wanted?: number | null) => choices.find((choice) => isSameId(choice.id, wanted))
  // The id comes first, the text second. For example, the words 'Cream' without an id find the
  // choice with that text, while 'Throat swells' finds none and is returned as own text beside
  // "Other". Without id and words the choice stays empty and the own text is ''.
  const choice = byId(id) ?? choices.find(({ display_text }) => display_text === words)
  return choice || !words ? { choice, own: own ?? '' } : { choice: byId(otherId), own: words }
}

/**
 * Depends on its arguments alone, not on the open form. It therefore serves to fill the form, to
 * find a severity that must stay selectable, and to convert a fresh read before saving.
 */
function formOf(choices: AllergyAddChoices, { entry, ...detail }: KnownAllergy): AllergyForm {
  const kinds = choices.allergy_name_choices
  const kindName = detail.allergy?.name ?? ''
  // Upper and lower case don't matter, as the detail gives the kind by name and not by id.
  const kind = kinds.find(({ name }) => name?.toLowerCase() === kindName.toLowerCase())
  // The detail has the severity just as text, so the id for one that is no longer on offer has to
  // come from the list entry.
  const keptSeverity = entry?.severity_id ? { id: entry.severity_id, display_text: entry.severity ?? '' } : undefined
  const reaction = answerOf(
    choices.reaction_choices, REACTION_OTHER_ID, detail.reactions, detail.other_reaction, entry && shownReaction(entry))
  const treatment = answerOf(
    choices.treatment_choices, TREATMENT_OTHER_ID, detail.treatment, detail.other_treatment, entry && shownTreatment(entry))
  return {
    // An allergy that is no longer on offer keeps its name as the member's own.
    allergy: kind ?? kinds.find((one) => one.is_other_allergy), name: detail.name || (kind ? '' : kindName),
    severity: choices.severity_choices.find(({ display_text }) => display_text === detail.severity) ?? keptSeverity,
    reactions: reaction.choice, otherReaction: reaction.own, treatment: treatment.choice, otherTreatment: treatment.own,
  }
}

export function AddEditAllergyCtrl(services: Services, { params }: ScreenInputs) {
  const { $featureFlags, allergiesService, commonUtils, 'HealthData/HealthDataService': healthData } = services
  // Without a numeric id in the route this is NaN and becomes undefined, which turns the page into
  // the one for adding.
  const id = Number(params.allergyId) || undefined
  /** The FHIR service takes texts where the platform takes ids. */
  const speaksInWords = !!$featureFlags.fetchedFeatureFlags.useFHIRHealthData

  /** Finds the new allergy after a lost answer, even if the list had the same one before. */
  const added = id ? undefined : additions(() => allergiesService.getAllergies({}))

  const form = reactive<AllergyForm>({ name: '', otherReaction: '', otherTreatment: '' })
  /** `overNewest` compares with these: the values that the form opened with, and each try to save. */
  let before: AllergyBody[] = []
  const check = useForm()
  const vm = reactive({
    form, check, isEditing: !!id,
    choices: loading(ask),
    isNotFound: computed((): boolean => !!id && (vm.choices.error as ApiError | undefined)?.status === NOT_FOUND),
    /** Whether the kind of allergy is fixed. Only an allergy that the member named can be changed into another one. */
    isKindFixed: false,
    ownReaction: computed(() => isOwnReaction(form)),
    ownTreatment: computed(() => isOwnTreatment(form)),
    saving: sending((error) => refusalOf(error) ?? translate('Your internet connection failed. Please try again later.'), {
      form: check,
      // The allergy was removed elsewhere; loading it again shows that.
      outcomes: id ? { [NOT_FOUND]: () => { void vm.choices.load() } } : {},
    }),
    removing: sending(() => translateMarkup('An error occurred while removing the current allergy. Please contact us at [[email]]')),
    saveData, removeAllergy,
    // `goBack` gets its value further down, after this object is built. The arrow function looks
    // it up when it is called.
    goBack: () => leavePage(() => goBack()),
  })

  // Both requests have to succeed. If the list lacks the allergy, `entry` is undefined and the
  // form relies on the detail alone.
  async function look(wanted: number): Promise<KnownAllergy> {
    const [detail, { allergies }] = await Promise.all([allergiesService.getAllergyDetail(wanted), allergiesService.getAllergies({})])
    return { ...detail, entry: allergies.find((entry) => isSameId(entry.id, wanted)) }
  }
  async function ask() {
    const [choices, detail] = await Promise.all([allergiesService.getAllergyAddChoices(), id ? look(id) : undefined])
    // `formOf` returns the very object from the choices if the severity is on offer, so adding it
    // to the set makes no duplicate. A kept severity is a new object and becomes one more option.
    const severities = new Set(choices.severity_choices)
    const severity = detail && formOf(choices, detail).severity
    // A severity that is no longer on offer stays selectable.
    if (severity) severities.add(severity)
    return { ...choices, severity_choices: [...severities], detail }
  }

  const goBack = (replace = false) => void leadBack('allergies', {}, { replace })

  // Own texts go along just while "Other" is chosen; a leftover from an earlier choice is sent as
  // ''. A choice left empty becomes null instead of undefined, which JSON would drop.
  function bodyOf(filledIn: AllergyForm = form): AllergyBody {
    const { allergy, name, otherReaction, otherTreatment, reactions, severity, treatment } = filledIn
    const ownName = allergy?.is_other_allergy ? name : undefined
    const valueOf = (choice?: Choice) => (speaksInWords ? choice?.display_text : choice?.id) ?? null
    // With kind "Other" of id 9 and the name 'Latex', the platform gets `allergy: 9, name:
    // 'Latex'`, while the FHIR service gets 'Latex' as the allergy too.
    return {
      allergy: (speaksInWords ? ownName ?? allergy?.name : allergy?.id)!, name: ownName,
      severity: valueOf(severity), reactions: valueOf(reactions), treatment: valueOf(treatment),
      other_reaction: isOwnReaction(filledIn) ? otherReaction : '', other_treatment: isOwnTreatment(filledIn) ? otherTreatment : '',
    }
  }

  /** Sends a change. After a success, leads back. */
  function send(part: Sending, change: () => Promise<unknown>, text: string, attempt?: Attempt<unknown, AllergyEntry>) {
    const success = translate(text)
    return part.send(change, () => {
      commonUtils.showSuccessToast(success)
      goBack(true)
    }, { success, ...attempt })
  }

  function saveData() {
    // Taken before anything is awaited, so what is typed during the requests does not alter the
    // body that is sent.
    const body = bodyOf()
    if (id) {
      // The fresh read takes the same way through `formOf` and `bodyOf` as the form's values, so
      // the bodies can be compared field by field. It needs the loaded choices.
      const newest = async () => bodyOf(formOf(vm.choices.data!, await look(id)))
      return send(vm.saving, async () => allergiesService.updateAllergy(id, await overNewest(before, body, newest, TOGETHER)),
        'Nice! You’ve successfully updated your allergy.')
    }
    // The body has a name just for a kind the member named; otherwise the chosen kind's own name
    // is used. An allergy must be chosen by now.
    const name = body.name ?? form.allergy!.name
    const severity = form.severity?.display_text
    return send(
      vm.saving, () => speaksInWords ? healthData.addAllergyIntolerance(body) : allergiesService.addAllergy(body),
      'Nice! You’ve successfully added your allergy.',
      {
        about: form.allergy!.id, entry: body, correct: (saved) => allergiesService.updateAllergy(saved.id, body),
        // Looks for the name and severity that were sent, so 'SEVERE' in the list matches 'Severe'
        // while 'Mild' does not. `added` exists here because this branch runs without an id.
        found: () => added!.find(({ allergies }) => allergies.filter((entry) =>
          isAlike(shownName(entry), name) && isAlike(entry.severity, severity))),
      })
  }
  // Needs an id, so it may be called just while editing.
  function removeAllergy() {
    return send(vm.removing, () => allergiesService.removeAllergy(id!), 'Nice! You’ve successfully deleted your allergy.')
  }

  askToLeave(() => check.dirty && !vm.saving.isSending && !vm.removing.isSending)
  // The conditions are checked when the answer arrives, not when it is asked for. Input made in
  // between, or a change being sent, thus keeps the form from being filled anew.
  if (id) whenBackInFront(ask, (newer) => {
    if (vm.choices.data && !check.dirty && !vm.saving.isSending && !vm.removing.isSending) vm.choices.data = newer
  })
  // New data refills the whole form, so whoever sets `choices.data` must make sure that no input
  // is lost. For a new allergy there is no detail, and the form stays as it is.
  watch(() => vm.choices.data, (choices) => {
    const { detail } = choices ?? {}
    if (!choices || !detail) return
    Object.assign(form, formOf(choices, detail))
    vm.isKindFixed = !!form.allergy && !form.allergy.is_other_allergy
    // Must follow the filling of the form, as `bodyOf` reads it. These values let a save tell the
    // member's changes from those made elsewhere.
    before = [bodyOf()]
  })
  return vm
}
export type AddEditAllergyCtrl = ReturnType<typeof AddEditAllergyCtrl>
