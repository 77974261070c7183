import { computed, onScopeDispose, reactive, watch } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { leadBack, leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { sameSession } from '@/core/storage/sameSession'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import type { PortalCredentials, PortalEntry, StoredCredentials } from '@/shared/records/portals'
import { providerIdOf } from '../recordConnections'
import { backToStart, idsOf, inPlaceOfForm, tabFor } from '../recordsFlow'

const { images, MRC_AUTOMATION: { CREDENTIAL_VERIFICATION_SYNC_INTERVAL: INTERVAL }, templateUrls } = OV_CONSTANTS
const EVENT = 'MRC - Submit Credentials'
const nameOf = ({ name, physician_practice_map, portal_name, practice_names }: PortalEntry) => {
  const [physician, practice] = physician_practice_map?.[0] ?? []
  return portal_name || practice || practice_names?.[0] || physician || name
}
const MOST_TRIES = 3

interface Check { isRunning: boolean, isRefused: boolean, isSameSession: () => boolean }
/** The current check of each portal. It goes on after the member leaves the form, until the form is sent again. */
const checks = new Map<string, Check>()
const keyOf = ({ id, no_portal }: PortalEntry) => `${no_portal ? 'practice' : 'portal'} ${id}`

/** User name and password of a patient portal. The platform tries them while the member waits. */
export function ProvidePortalCredentialsCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, doctorsService, imageCache, loginFactory, mixPanelService, modalService } = services
  const providerId = Number(params.providerId) || undefined
  const connectionId = Number(params.connectionId) || undefined
  const isFacility = !!params.isFacility
  const affected = idsOf(params.affectedConnections)
  const handled = idsOf(params.allAffectedConnections)
  let refusals = 0
  let isHere = true
  onScopeDispose(() => { isHere = false })
  Orvia.rootScope.headerTitle = translate('Login and Password')

  const form = useForm()
  const vm = reactive({
    form, username: '', password: '', confirmPassword: '',
    entry: loading(load),
    /** The provider or practice whose records the portal has. */
    owner: computed((): string => {
      const { name = '', physician_practice_map, practice_names } = vm.entry.data ?? {}
      const [physician, practice] = physician_practice_map?.[0] ?? []
      return physician && practice ? translate('[[physician]] at [[practice]]', { physician, practice })
        : physician || practice || practice_names?.[0] || name
    }),
    storing: sending(() => translateMarkup(
      'An error occurred while getting list of medical record authorizations. Please contact us at [[email]].'), { form }),
    isChecking: false, isRefused: false,
    /** The check of credentials that were sent before the form was opened again. */
    earlier: undefined as Check | undefined,
    submit, cancel, assist, goBack: () => leaving(() => leadBack('dashboard')),
    chat: () => loginFactory.liveChat(`${EVENT} - Need Further Assistance`),
  })
  const leaving = askToLeave(() => vm.form.dirty)
  imageCache.precache(images.health_record)
  /** Number of the try, for analytics. Missing until the portal's first answer. */
  let retryCount: number | undefined
  const properties = () => ({
    affectedMemberConnections: vm.entry.data?.affected_member_connections, portalId: vm.entry.data?.no_portal ? null : vm.entry.data?.id,
    providerId, isFacility, ...retryCount && { retryCount },
  })
  const track = (event: string) => mixPanelService.trackEvent(event, properties())

  async function load(): Promise<PortalEntry | undefined> {
    const connections = connectionId ? [connectionId] : affected
    const entries = await doctorsService.getPortalList({
      new_workflow: true, ...connections.length ? { connection_list: connections } : providerId ? providerIdOf(providerId, isFacility) : {},
    })
    return entries?.[0]
  }
  watch(() => vm.entry.isLoading, (isLoading) => {
    const check = vm.entry.data && checks.get(keyOf(vm.entry.data))
    if (vm.entry.data) vm.earlier = check?.isSameSession() ? check : undefined
    else if (!isLoading && !vm.entry.error) void leadOn('medical_connection_list', { isFinalState: true, showModals: true })
  })

  // After a successful check, load again: the portal needs no credentials any more.
  watch(() => !!vm.earlier && !vm.earlier.isRunning && !vm.earlier.isRefused, (isOver) => {
    if (isOver && !vm.form.dirty) void vm.entry.load()
  })

  // Sending

  function store(body: PortalCredentials): Promise<StoredCredentials> {
    const { member_portal_id, no_portal } = vm.entry.data!
    if (no_portal) return doctorsService.createProviderCredentials(body)
    return member_portal_id ? doctorsService.updateMemberPortal(member_portal_id, body) : doctorsService.createMemberPortal(body)
  }
  async function submit() {
    const entry = vm.entry.data!
    const { password, username } = vm
    vm.isRefused = false
    vm.earlier = undefined
    checks.delete(keyOf(entry))
    let stored: StoredCredentials | undefined
    await vm.storing.send(async () => {
      const encrypted = await commonUtils.encryptDataInRSA(password)
      stored = await store({ ...entry.no_portal ? { practice: entry.id } : { portal: entry.id }, username, password: encrypted, is_rsa_encrypted: true })
      track(EVENT)
      return stored
    }, async (reply) => {
      if (entry.no_portal) await askForAddress(entry.id)
      handled.push(...entry.affected_member_connections ?? [])
      if (!reply.is_automation_triggered) return finish()
      entry.member_portal_id = reply.id
      // Don't await the check, which would keep the form busy.
      void verify(entry, reply)
    }, {
      entry: { username, password },
      found: async () => {
        const known = await findStored(entry)
        if (known) track(EVENT)
        return known
      },
    })
    // If the member has left the page meanwhile, check all the same.
    if (!isHere && stored?.is_automation_triggered && !checks.has(keyOf(entry))) void verify(entry, stored)
  }
  /** After a lost answer: if the portal needs no credentials any more, they were stored. Otherwise the next try replaces them. */
  async function findStored(entry: PortalEntry): Promise<StoredCredentials | undefined> {
    const now = await load()
    if (!now || keyOf(now) !== keyOf(entry)) return { id: entry.id, is_automation_triggered: false, max_automation_verification_wait_time: 0 }
    entry.member_portal_id = now.member_portal_id ?? entry.member_portal_id
  }
  /** The practice's portal isn't known yet; the member may know its address. */
  const askForAddress = (practiceId: number) => modalService.open({
    templateUrl: templateUrls.unknown_portal_link_modal, controller: 'UnknownPortalLinkCtrl', windowClass: '',
    resolve: { practiceId },
  }).result.catch(() => mixPanelService.trackEvent(`${EVENT} - Let’s Double Check - Clicked out of the modal`))

  /**
   * Polls whether the portal accepts the credentials, also after the member has left the page, but
   * only in the same session. When the time is up, it opens the next page and checks once more.
   */
  async function verify(entry: PortalEntry, { id, max_automation_verification_wait_time }: StoredCredentials) {
    const most = (max_automation_verification_wait_time || 0) / INTERVAL
    if (most <= 0) return finish()
    const own: Check = reactive({ isRunning: true, isRefused: false, isSameSession: sameSession() })
    checks.set(keyOf(entry), own)
    const counts = () => own.isRunning && own.isSameSession() && checks.get(keyOf(entry)) === own
    vm.isChecking = true
    let isOver = false
    async function look() {
      const answer = await doctorsService.getAutomationStatus(id).catch(() => undefined)
      if (!counts()) return
      own.isRefused = answer?.is_valid === false
      own.isRunning = !answer?.is_valid && !own.isRefused && !!answer?.is_automation_triggered
      if (answer?.is_valid) tellSuccess(isOver)
      else if (own.isRunning || isOver) return
      else if (own.isRefused) refuse()
      else finish()
    }
    // Don't await slow answers, which would lengthen the wait.
    let last: Promise<void> | undefined
    for (let tick = 1; tick < most + 2; tick++) {
      await new Promise((done) => { setTimeout(done, INTERVAL * 1_000) })
      if (!counts()) return
      if (tick > most && !isOver) {
        isOver = true
        finish()
      }
      last = look()
    }
    await last
    own.isRunning = false
  }
  function refuse() {
    refusals += 1
    retryCount = refusals + 1
    track(`${EVENT} - Invalid Credentials Entered`)
    if (refusals >= MOST_TRIES) {
      track(`${EVENT} - Invalid Credentials entered 3 times`)
      return finish(true)
    }
    vm.form.reset()
    Object.assign(vm, { isChecking: false, isRefused: true })
  }
  function tellSuccess(hasLedOn: boolean) {
    vm.isChecking = false
    retryCount = refusals + 1
    track(`${EVENT} Success - Success Modal Open`)
    const leave = (state: string) => () => { void (isHere ? leaveFor(state, {}, inPlaceOfForm()) : openPage(state)) }
    commonUtils.thumbsUpModal(
      translate('Connection Created!'),
      translate('You\'ve successfully connected to your medical records with [[portalName]]. These records should be viewable in My Health in the next few minutes.', { portalName: nameOf(vm.entry.data!) }),
      translate('Add another connection'), 'MRC - Credentials Success Modal - Add Another Connection Clicked', undefined, leave('doctors_list'), undefined,
      translate('View Records'), leave('clinical_summary'), () => { if (!hasLedOn) finish() }, 'MRC - Credentials Success Modal - View Records Clicked',
      properties(), properties())
  }

  /** Leads to the next portal or to the connections, if the member is still here. */
  function finish(isRefused = false) {
    vm.isChecking = false
    if (!isHere) return
    const isLab = !!vm.entry.data?.is_labs_only_portal
    const { connectionList } = params
    if (String(params.isMoreConnections) === 'true') {
      void openPage('portal_doctors_list', { providerId, allAffectedConnections: handled, connectionList, isFacility, isLab }, inPlaceOfForm())
    } else if (connectionId) {
      const [profile, own] = !providerId ? ['medical_connection_list'] : isFacility
        ? ['facility_profile', { facilityId: providerId }] : ['doctor_profile', { doctorId: providerId }]
      void leadBack(profile, own, inPlaceOfForm())
    } else {
      void openPage('medical_connection_list', {
        // After refused credentials, the list doesn't announce any records.
        isFinalState: true, tab: tabFor(isLab), ...!isRefused && { portalCredentialAdded: true, showModals: true },
      }, inPlaceOfForm())
    }
  }

  // Cancel, help

  async function cancel() {
    track(`${EVENT} - Cancel`)
    const isSure = await commonUtils.medicalConnectionRefusalInfo({ providerId, isFacility }).result.catch(() => false)
    if (isSure) backToStart('dashboard', { avoidPromptLogin: true })
  }
  function assist() {
    const { data: entry } = vm.entry
    if (entry) modalService.open({ templateUrl: templateUrls.providerCredentialsAssistanceModal, resolve: { entry, track } })
  }
  return vm
}
export type ProvidePortalCredentialsCtrl = ReturnType<typeof ProvidePortalCredentialsCtrl>
