import type { Moment } from 'moment'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { leaveFor, openPage } from '@/core/openPage'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { router } from '@/core/router'
import type { VirtualHealthProgram } from '@/core/settings/records'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'

/** This page redirects to the member's programs. */
const PARTNER_PAGE = 'teladoc_redirect'
const { EVERYDAY } = OV_CONSTANTS.VIRTUAL_HEALTH.PROGRAM.AVAILABILITY
/** Times of day in this format can be compared as text, also on days when the clocks change. */
const CLOCK = 'HH:mm:ss.SSS'

export class VirtualHealthService {
  constructor(private services: Services) {}

  async #clientInfo() {
    return (await this.services.dynamicSettingsService.memberDynamicSettings()).client_info ?? {}
  }
  getVirtualHealthPrograms = async () => recordsOf((await this.#clientInfo()).telemedicine_partners)
  hasPermission = () => this.getVirtualHealthPrograms().then((programs) => programs.length > 0, () => undefined)
  getVirtualHealthProgramDetail = async (id: number) => (await this.getVirtualHealthPrograms()).find((program) => program.id === id)
  /**
   * Opening hours count in their own time zone, and may run past midnight.
   * The server names days in the member's language or in English.
   */
  isProgramAvailableNow({ availability }: VirtualHealthProgram, present = Date.now()): boolean {
    return !availability?.length || availability.some(({ day, time_end, time_start, timezone }) => {
      const now = moment.tz(present, timezone)
      const at = (time: string) => moment.utc(time, 'hh:mm A', 'en').format(CLOCK)
      const [clock, start, end] = [now.format(CLOCK), at(time_start), at(time_end)]
      const isOn = (date: Moment) => [EVERYDAY, date.format('dddd'), date.clone().locale('en').format('dddd')]
        .some((name) => name.toLowerCase() === day.toLowerCase())
      return start <= end ? isOn(now) && start <= clock && clock <= end
        : (isOn(now) && start <= clock) || (isOn(now.clone().subtract(1, 'day')) && clock <= end)
    })
  }
  getVirtualHealthTabName = () => this.#clientInfo().then(
    ({ virtual_health_launch_name: own }) => own || translate('Access Virtual Health'), () => undefined)

  /** Opens the member's program, the list if there are several, or the providers if there is none. */
  async handleVirtualHealthRedirection(): Promise<void> {
    const { name } = router.globals.current
    const [profile, programs] = await Promise.all([
      this.services.profileService.getProfile().catch(() => undefined), this.getVirtualHealthPrograms().catch(() => undefined),
    ])
    if (!programs || router.globals.current.name !== name) return
    const [program, ...more] = programs
    const open = (page: 'doctors_list' | 'talk_to_doctor' | 'virtual_health') =>
      void (name === PARTNER_PAGE ? leadOn(page) : openPage(page))
    if (!program) return open('doctors_list')
    if (more.length) return name === 'virtual_health' ? undefined : open('virtual_health')
    if (profile?.future_insurance_available && profile.client_slug === OV_CONSTANTS.CLIENT_SLUGS.PENDRA) {
      return this.openTelemedicineNotAvailableModal()
    }
    const isTeladoc = program.name === OV_CONSTANTS.TELADOC_SLUG_NAME_MAP.teladoc
    if (isTeladoc && this.services.appStorage.get('is_demo_user')) return open('talk_to_doctor')
    // The program's page leads back to where the member came from, not to this screen.
    void leaveFor('virtual_health_program', { id: program.id, params: router.globals.params.params }, { replace: name === PARTNER_PAGE })
  }

  openTelemedicineNotAvailableModal() {
    this.services.commonUtils.genericInfoModal({
      image: OV_CONSTANTS.images.newDoctor,
      removeImgBg: true,
      heading: translate('Telemedicine'),
      paragraphs: [translate(
        'This feature is not available at this time. It will become available once we have received confirmation of insurance.')],
      buttons: [{ id: 'got-it', text: translate('Got it!'), class: 'orvia-btns__primary' }],
    })
  }
}

declare module '@/core/orvia' {
  interface Services { virtualHealthService: VirtualHealthService }
}
Orvia.service('virtualHealthService', (services) => new VirtualHealthService(services))
