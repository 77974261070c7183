/*
 * Runs the form on which a member ticks locations of one provider or facility, signs and sends the
 * release. Opening it loads the locations: a single one is ticked at once, and an empty list leads
 * away from the form. `authorize` sends what `vm` holds through `vm.signing`. The reply, or the
 * one `findSigned` builds after a lost answer, goes to `goOn`, which puts the portal list in place
 * of the form. Two flags link these steps: `isSigned` ends the question on leaving, and
 * `isChecked` holds back a renewal until the locations have been loaded again.
 */
import { computed, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import type { ModalInstance } from '@/core/modal/modalService'
import { leadBack, openPage } from '@/core/openPage'
import type { Going } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { readWayBack } from '@/core/wayBack'
import { refusalSurveyOf } from '@/shared/commonUtils/dialogs/connections/isMedicalConnectionRefusalSurvey'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import { onOutcome } from '@/shared/commonUtils/dialogs/queue/onOutcome'
import { useForm } from '@/shared/forms/useForm'
import type { AuthorizableProvider, ReleaseReply } from '../recordConnections'
import { inPlaceOfForm } from '../recordsFlow'

const { AUTHORIZED_PERSON: { AUTHORIZED_REPRESENTATIVE, GUARDIAN, PARENT }, images, templateUrls } = OV_CONSTANTS
const EVENT = 'Providers - Medical Records - Authorization Form - '

/** The member signs that a provider may hand out their records. */
export function MedicalRecordAuthorizationCtrl(services: Services, { params }: ScreenInputs) {
  const { appStorage, commonUtils, doctorsService, kinfoldService, mixPanelService, modalService, profileService } = services
  // A missing or unreadable id becomes NaN, which the `!providerId` check further down catches
  // along with 0.
  const providerId = Number(params.providerId)
  const isFacility = !!params.isFacility
  const track = (action: string, more = {}) => mixPanelService.trackEvent(EVENT + action, { isFacility, providerId, ...more })

  const form = useForm()
  // `reactive` unwraps computed values, so the code below reads `vm.isLab` without `.value`. The
  // functions named here are declared further down and are hoisted.
  const vm = reactive({
    form,
    providers: loading(load),
    profile: loading(async () => (await profileService.getProfile()).user),
    /** Ids of the locations to authorize. */
    locations: [] as number[],
    hasAccepted: false, signature: '', authDate: moment(),
    isForSomebody: !(appStorage.get<UserInfo>('user_info')?.is_original_user ?? false),
    authorizedBy: undefined as number | undefined,
    /** With full rights the signer is preset, and can't be changed. */
    isSignerFixed: !!Orvia.rootScope.kinfoldSectionPermissions?.restrictedSection.all,
    isLab: computed((): boolean => isFacility && !!vm.providers.data?.[0]?.is_lab),
    signing: sending(() => translateMarkup('An error occurred. Please contact us at [[email]]'), { form }),
    /** Loads the survey that asks why the member declines. */
    declining: sending(() => undefined),
    authorize, cancel, showTerms, goBack: () => leaving(() => goBack()), track,
  })

  // Set by `goOn` before it navigates. The signature stays in `vm` after sending, so without this
  // flag it would still count as unsaved input.
  let isSigned = false
  const leaving = askToLeave(() => !!vm.signature && !isSigned)
  watch(() => vm.hasAccepted, () => mixPanelService.trackEvent(`${EVENT}Clicked Accept Terms & Conditions`))

  // Brings doctors and facilities into one shape, a list of providers with their locations. It
  // changes no state, so `findSigned` can call it too.
  async function load(): Promise<AuthorizableProvider[]> {
    if (!isFacility) {
      // A single entry loses the locations that can't be connected: of 31, 32 and 33 with only 32
      // possible, 32 is left. Several entries are passed on unfiltered, which is why `findSigned`
      // checks `connection_possible` again.
      const [first, ...others] = await doctorsService.getDoctorAuthDetails({ physician_id: [providerId], hide_unsupported_locations: true })
      if (!first || others.length) return first ? [first, ...others] : []
      return [{ ...first, locations: first.locations.filter(({ connection_possible }) => connection_possible) }]
    }
    // A facility is its own single location: its id is offered here and later sent as `practice`.
    // Once it is authorized the list is empty, and the watcher below leaves the form.
    const { address, full_name, id, is_lab, is_unauthorized } = await doctorsService.getFacilityAuthDetails(providerId)
    return [{ full_name, is_lab, locations: is_unauthorized ? [{ id, address, connection_possible: true }] : [] }]
  }
  // Runs for the first load and again when `checkAgain` reloads. A single location replaces
  // whatever was ticked; with two or more the member's choice stays as it is.
  watch(() => vm.providers.data, (providers) => {
    if (!providers) return
    const locations = providers.flatMap((provider) => provider.locations)
    // Nothing to authorize: replace the form in the history, so that "Back" doesn't lead to it again.
    if (!locations.length) goBack({ replace: true })
    else if (locations.length === 1) vm.locations = [locations[0]!.id]
  })

  async function presetSigner() {
    const choices = await kinfoldService.getKinfoldRelationshipChoices()
    // After a switch to another member, the family has to be loaded again.
    const relation = (Orvia.rootScope.currentUserRelation
      ?? await kinfoldService.getKinfoldSwitchChoices().then(() => commonUtils.getUserRelation()))?.toLowerCase()
    // Compares in lower case on both sides, so that the relation 'son' finds the choice 'Son'. An
    // unknown relation such as 'Neighbour' gives an empty list here.
    const categories = choices.filter(({ display_text }) => display_text?.toLowerCase() === relation).map(({ category }) => category)
    // 'Children' makes the signer a parent, another category except 'Others' a guardian, and the
    // rest, including no match, a representative. So 'Son' gives PARENT and 'Wife', in the
    // category 'Spouse', GUARDIAN. `??=` keeps a signer who was chosen while the requests ran.
    vm.authorizedBy ??= categories.includes('Children') ? PARENT
      : categories.some((category) => category && category !== 'Others') ? GUARDIAN : AUTHORIZED_REPRESENTATIVE
  }
  // If the preset fails, the choice is unlocked. A fixed signer without a value could not be
  // filled in by the member.
  if (vm.isForSomebody) presetSigner().catch(() => { vm.isSignerFixed = false })
  if (!providerId) void leadOn('dashboard')

  /** The locations to renew may have changed since the form opened, so check them first. */
  let isChecked = !params.reAuthorize
  // Tells `authorize` whether it may go on with the selection. Say 31 is ticked and the reload
  // offers just 32: 31 is dropped, 32 gets ticked by the watcher, and nothing is sent. The next
  // press finds `isChecked` set and sends 32.
  async function checkAgain() {
    const signedFor = vm.locations
    await vm.providers.load()
    const open = vm.providers.data?.flatMap((provider) => provider.locations) ?? []
    vm.locations = vm.locations.filter((id) => open.some((one) => one.id === id))
    // After a failed reload this stays false, so nothing is sent and the next press loads again.
    isChecked = !vm.providers.error
    // If loading has selected the only location left, let members see it before they sign for it.
    return isChecked && vm.locations.every((id) => signedFor.includes(id))
  }
  async function authorize() {
    // The length is tested last because `checkAgain` can empty the selection and still return
    // true, as `every` holds for an empty list.
    if (!isChecked && !await checkAgain() || !vm.locations.length) return
    // Expects a data URL and sends the part after the prefix: 'data:image/png;base64,abc=' goes
    // out as 'abc='. For members who sign for themselves, spreading `false` adds no
    // `authorized_by`.
    const signed = { signature: vm.signature.split('base64,')[1]!, ...vm.isForSomebody && { authorized_by: vm.authorizedBy } }
    // A copy, so that ticks changed while the request runs affect neither the tracked event nor
    // the comparison in `findSigned`.
    const locations = [...vm.locations]
    const tell = () => track('Clicked Authorize', isFacility ? {} : { physicianPracticeLocations: locations })
    await vm.signing.send(async () => {
      // One id is enough for a facility, since `load` gives it at most one location.
      const reply = await (isFacility
        ? doctorsService.authorizePractices({ practice: locations[0]!, is_lab: vm.isLab, ...signed })
        : doctorsService.authorizeLocations({ location_list: locations, ...signed }))
      // Comes after the await, so a rejected request isn't tracked. An empty reply turns into
      // `{}`, which `goOn` can take apart and treats as no earlier connection.
      tell()
      return reply ?? {}
    }, goOn, {
      entry: [locations, signed], success: translate('Authorization successful!'),
      found: async () => {
        // Undefined means that the release didn't arrive, so no event is sent for it.
        const reply = await findSigned(locations)
        if (reply) tell()
        return reply
      },
    })
  }
  /** After a lost answer: reloads the locations. If none of these can still be authorized, the request did arrive. */
  async function findSigned(locations: number[]): Promise<ReleaseReply | undefined> {
    // Calls `load` directly instead of `vm.providers.load`. An empty answer is the good case here,
    // but in `vm.providers` it would set off the watcher that leaves the form for the profile.
    const providers = await load()
    const open = providers.flatMap((provider) => provider.locations).filter(({ connection_possible }) => connection_possible)
    // A single id that is still open counts as not arrived. If 31 was sent and the reload no
    // longer offers it, the reply built below reports one new connection without its id.
    if (open.some(({ id }) => locations.includes(id))) return undefined
    return { connections_authorized: [], new_connections_count: locations.length, connection_already_established: false }
  }
  function goOn({ connection_already_established, connections_authorized, new_connections_count }: Partial<ReleaseReply>) {
    isSigned = true
    const toPortals = (goodNews: boolean) => void openPage('portal_doctors_list', {
      providerId, isFacility, connectionList: connections_authorized, newConnectionsCount: new_connections_count, isLab: vm.isLab, goodNews,
    }, inPlaceOfForm())
    if (connection_already_established) tellGoodNews(() => toPortals(true))
    else toPortals(false)
  }
  /** Says that the member has already connected this portal for another provider. */
  function tellGoodNews(toPortals: () => void) {
    let isViewing = false
    const modal: ModalInstance = openInfoModal({
      image: images.health_record, heading: translate('Good News!'), paragraphs: [translate(
        'Good News! Since you\'ve already added medical records from another provider who uses this portal, we can automatically pull in these records. No need to add your credentials again.')],
      buttons: [
        { id: 'ok', class: 'orvia-btns__primary', text: translate('OK'), onClick: () => modal.close() },
        {
          id: 'view-records', class: 'orvia-btns__secondary', text: translate('View my records'), onClick() {
            // Must be set before the modal closes: `ended` reads it and would otherwise open the
            // portal list as well. "OK" leaves it false and so goes on to the portals.
            isViewing = true
            modal.close()
            void openPage('health_id', { tab: 'clinical' }, inPlaceOfForm())
          },
        },
      ],
    })
    onOutcome(modal, { ended: () => { if (!isViewing) toPortals() } })
  }

  /** Asks once why the member doesn't authorize the provider. */
  function cancel() {
    track('Clicked Cancel')
    const ask = () => doctorsService.getConnectionRefusalSurvey(refusalSurveyOf(isFacility), providerId, isFacility)
    // A failed survey request becomes undefined and is treated like a completed survey: the member
    // simply goes back. Declining must not hang on the survey.
    void vm.declining.send(() => ask().catch(() => undefined), (survey) => {
      if (!survey || survey.is_survey_completed) return goBack()
      const { back, params: backParams } = readWayBack()
      commonUtils.medicalConnectionRefusalSurvey(providerId, isFacility, survey, back, backParams)
    })
  }
  function showTerms() {
    track('View Terms and Conditions')
    modalService.open({
      templateUrl: templateUrls.mrcTermConditionModal, controller: 'ReleaseTermsCtrl', size: 'SIZE_504', windowClass: '',
    })
  }
  // The plain way back. `vm.goBack` wraps it in the question about the signature, while `cancel`
  // and the watcher for an empty list call it directly.
  function goBack(change?: Going) {
    if (isFacility) void leadBack('facility_profile', { facilityId: providerId }, change)
    else void leadBack('doctor_profile', { doctorId: providerId }, change)
  }
  return vm
}
export type MedicalRecordAuthorizationCtrl = ReturnType<typeof MedicalRecordAuthorizationCtrl>
