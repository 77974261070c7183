/*
 * Runs one form for two purposes, told apart by the route: mailing the health summary to a
 * recipient, or downloading it. Section choices, doctors and, for sharing, possible recipients
 * load separately. Watchers then preselect sections and doctors from what has arrived. Both ways
 * of sending build the same content from the selection, reset the form once they succeed and then
 * leave the page. The summary page passes in the ids of sections without records, which start out
 * unselected.
 */
import { computed, reactive, watch } from 'vue'
import { askToLeave, leavePage } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { mayChange } from '@/core/guard/mayChange'
import { loading } from '@/core/loading/loading'
import { openAddressOnceKnown } from '@/core/native/openAddress'
import { leadBack, leaveFor } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { endOfDay, toDay } from '@/core/texts/days'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { toUTC } from '@/shared/commonUtils/dates/toUTC'
import { useForm } from '@/shared/forms/useForm'
import type { Choice } from '@/shared/records/choice'
import type { KinfoldMember, KinfoldRelationshipChoice } from '@/shared/records/kinfoldMember'
import type { Timeframe } from '../timeframe/timeframe'
import { mayShareSection } from './mayShareSection'
import { recipientsOf } from './recipients'
import type { Recipient } from './recipients'

const {
  DEFAULT_KINFOLD_TERM, formats: { filterDateTime }, MINIMUM_REGISTRATION_AGE, ROUTE_STATES: { SHARE_CLINICAL_SUMMARY },
  settings: { BAD_REQUEST }, templateUrls,
} = OV_CONSTANTS
const SELF = 'Self'
/**
 * The default lets the watchers below pass undefined while a list has no data, which empties the
 * selection.
 */
const idsOf = (all: { id: number }[] = []) => all.map(({ id }) => id)

/** Mails the health summary to somebody, or downloads it. */
export function ShareClinicalSummaryCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, clinicalSummaryService, doctorsService, familyMemberService, kinfoldService, modalService } = services
  const isSharing = router.globals.current.name === SHARE_CLINICAL_SUMMARY
  // The parameter may be absent, a single value or a list, and the summary page sends its ids as
  // text. So nothing gives [], '4' gives [4], and ['4', '7'] gives [4, 7].
  const emptySections = [params.emptySections ?? []].flat().map(Number)
  const form = useForm()
  /** Lists that a helper has no right to aren't requested. */
  const rights = Orvia.rootScope.kinfoldSectionPermissions

  const vm = reactive({
    isSharing, form,
    choices: loading(async () => {
      // A download has no recipient, so it does without relationships and the age of consent.
      const [sections, relationships, ageOfConsent] = await Promise.all([
        clinicalSummaryService.getClinicalSummarySectionChoices(),
        isSharing ? kinfoldService.getKinfoldRelationshipChoices() : [],
        isSharing ? kinfoldService.getAgeOfConsent() : undefined,
      ])
      return { sections: sections.filter(({ id }) => mayShareSection(id)), relationships, ageOfConsent }
    }),
    /** Doctors whose records to include, and possible recipients. */
    doctors: loading(async () => rights?.doctors.read ? doctorsService.getOwnPhysicians() : []),
    people: isSharing ? {
      family: loading(async () => rights?.familyHistory.read && await familyMemberService.getFamilyMemberList() || {}),
      tree: loading(async () => rights?.familyHistory.read && await familyMemberService.getFamilyHistoryTree() || {}),
      kinfold: loading(async () => {
        const members = await kinfoldService.getKinfoldMembers({ exclude_invites: true })
        // An answer that isn't a list is thrown, so that it counts as a failed load and never
        // reaches the recipients.
        if (!Array.isArray(members)) throw members
        return members as KinfoldMember[]
      }),
    } : undefined,
    kinfoldTerm: DEFAULT_KINFOLD_TERM,
    recipients: computed((): Recipient[] | undefined => {
      // Undefined means that some list is still to come. Lists skipped for lack of rights load as
      // empty values, which count as there, so they don't hold up the rest. For a download
      // `people` is undefined, and so is this.
      const { choices, doctors, people } = vm
      const { family, kinfold, tree } = people ?? {}
      if (!choices.data || !doctors.data || !family?.data || !kinfold?.data || !tree?.data) return undefined
      // Whoever was born before this moment is of age. With an age of consent of 16, it lies
      // exactly 16 years back from now.
      const ofAgeBefore = moment().subtract(choices.data.ageOfConsent ?? MINIMUM_REGISTRATION_AGE, 'years')
      return recipientsOf({
        family: family.data, tree: tree.data, kinfold: kinfold.data, providers: doctors.data,
      }, ofAgeBefore)
    }),
    recipient: undefined as Recipient | undefined,
    person: { firstName: '', lastName: '', email: '', relationship: undefined as KinfoldRelationshipChoice | undefined },
    /** The relationship is on record, so its field is disabled. */
    isRelationshipKnown: false,
    hasTimeframe: false,
    timeframe: { startDate: undefined, endDate: undefined } as Timeframe,
    sections: [] as number[],
    providers: [] as number[],
    isEmpty: ({ id }: Choice) => emptySections.includes(Number(id)),
    sharing: sending(({ status }) => translate(status === BAD_REQUEST ? 'Please check the data you have entered.'
      : 'An error occurred while sharing health summary. Please refresh. If problem persists, contact administrator.'), { form, mayRepeat: !isSharing }),
    chooseRecipient, send, openHistory,
    // The arrow function puts off reading `goBack`, a constant that is only assigned after `vm`.
    goBack: () => leavePage(goBack),
  })

  const goBack = () => void leadBack('clinical_summary')
  /** Replaces the page, so that "Back" doesn't lead to the sent form. */
  const finish = () => void leadBack('clinical_summary', {}, { replace: true })
  // Both ways of sending reset the form before they leave, so a form that has been sent doesn't
  // count as having unsaved changes.
  askToLeave(() => form.dirty)

  // Needs the choices to be loaded. The relationship is compared with the ids regardless of case,
  // so 'Friend' finds 'friend'. Without a match the field is emptied and stays open for the user
  // to fill in.
  function chooseRecipient({ email, firstName, lastName, relationship }: Recipient) {
    const known = vm.choices.data!.relationships.find(({ id }) => String(id).toLowerCase() === relationship?.toLowerCase())
    vm.person = { email, firstName, lastName, relationship: known }
    vm.isRelationshipKnown = !!known
    // Clear the refusals, which were about the previous recipient.
    for (const name of Object.keys(form.fields)) form.setError(name, '')
  }

  function send() { return isSharing ? share() : download() }

  // A relationship must have been chosen, since its id is read without a check. Body and name are
  // fixed before the request starts, so later changes to the form affect neither the request nor
  // the message.
  function share() {
    const { email, firstName, lastName, relationship } = vm.person
    const fullName = `${firstName} ${lastName}`
    const sent = translate('Sent to [[fullName]].', { fullName })
    const body = { email, first_name: firstName, last_name: lastName, relationship: relationship!.id, ...contentOf() }
    return vm.sharing.send(() => clinicalSummaryService.shareClinicalSummary(body), async () => {
      form.reset()
      // Users who can't change the restricted section get a short message and leave at once. The
      // others see a confirmation that can lead on to the kinfold page.
      if (!mayChange('restrictedSection')) {
        services.commonUtils.showSuccessToast(sent)
        return finish()
      }
      // Closing the dialog gives true and dismissing it gives false, so a dismissal is a normal
      // answer here and not an error.
      const opensKinfold = await modalService.open({
        templateUrl: templateUrls.shareClinicalRecordConfirmation, resolve: { fullName, firstName, kinfoldTerm: vm.kinfoldTerm },
      }).result.then(() => true, () => false)
      if (opensKinfold) void leaveFor('kinfold', {}, { replace: true })
      // If the dialog has closed because another page opens, let that one open.
      else if (!router.globals.transition) finish()
    }, { success: sent })
  }

  // The recipient is the signed-in user as kept in storage. Missing details are sent as empty
  // strings.
  function download() {
    const { email = '', first_name = '', last_name = '' } = appStorage.get<UserInfo>('user_info') ?? {}
    const body = { email, first_name, last_name, relationship: SELF, ...contentOf() }
    // The address is passed as a promise, because it is only known once the platform has answered
    // with `file_url`.
    return vm.sharing.send(() => openAddressOnceKnown(
      clinicalSummaryService.shareClinicalSummary(body).then(({ file_url }) => file_url), '_system'), () => {
      form.reset()
      finish()
    })
  }

  // Selecting all doctors sends an empty list: with 3 loaded and 3 selected, `physicians` is [],
  // while with 2 selected it holds those two ids. The timeframe runs from the start of its first
  // day to the end of its last, converted to UTC, and a day that isn't set is left undefined.
  function contentOf() {
    const { endDate, startDate } = vm.timeframe
    return {
      sections: vm.sections, physicians: vm.providers.length === vm.doctors.data?.length ? [] : vm.providers,
      from_date: startDate ? toUTC(toDay(startDate)?.startOf('day'), filterDateTime) : undefined,
      to_date: endDate ? toUTC(endOfDay(endDate), filterDateTime) : undefined,
    }
  }

  function openHistory() {
    modalService.open({
      templateUrl: templateUrls.shareClinicalHistoryModal, controller: 'ShareClinicalHistoryModalCtrl', size: 'SIZE_504', backdrop: 'static',
    })
  }

  // Switching the timeframe on or off drops its days, so a range that was entered and then
  // switched off isn't sent.
  watch(() => vm.hasTimeframe, () => { vm.timeframe = {} })
  // Preselects the sections that have records. With sections 1, 2 and 3 offered and 2 passed in as
  // empty, 1 and 3 are selected. New data replaces whatever the user has selected.
  watch(() => vm.choices.data, (choices) => { vm.sections = idsOf(choices?.sections.filter((one) => !vm.isEmpty(one))) })
  // All doctors start out selected, which `contentOf` turns into an empty list unless the user
  // deselects some.
  watch(() => vm.doctors.data, (doctors) => { vm.providers = idsOf(doctors) })
  // Nothing waits for the term. If the request fails, the default set above stays.
  kinfoldService.getKinfoldTerm().then((term) => { vm.kinfoldTerm = term }, () => {})
  return vm
}
export type ShareClinicalSummaryCtrl = ReturnType<typeof ShareClinicalSummaryCtrl>
