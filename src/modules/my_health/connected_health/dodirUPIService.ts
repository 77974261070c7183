import { OV_CONSTANTS } from '@/core/constants'
import { configConstant } from '@/core/environment'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { inBrowser } from '@/core/storage/stored'
import { translate } from '@/core/texts/texts'
import { HumanConnect } from './humanConnect'
import type { HealthDataSource } from './wellness'

/** What the connect page reports at its end. It goes to the platform unchanged. */
export type ConnectResult = Record<string, unknown>
export type ConnectMode = 'wellness' | 'medical'

interface SourceChanges {
  connected_sources: HealthDataSource[]
  recently_disconnected_sources: HealthDataSource[]
  /** Ids of sources added on the last visit to the connect page. */
  new_added_sources: number[]
  reconnected_sources: number[]
}
export interface ConnectedSources extends SourceChanges {
  dynosense_sources: HealthDataSource[]
  alternative_sources: HealthDataSource[]
}
export interface MedicalSources extends SourceChanges {
  source_name_provider_id_map: Record<string, number>
}

export interface ImmunizationDose {
  id: number
  date: string
  immunization?: { immunization_id: number } | null
  physician_location?: string | null
  lot_number: string
  arm?: number | null
  reminder_needed_for_next_dose: boolean
  card?: { id: number, front_image: string | null } | null
}

const { APIUrls: { endpoints, externalEndPoints }, numericConstants: { SESSION_COOKIE_AGE } } = OV_CONSTANTS
const on = (path: string) => configConstant.DODIRU_CONNECT_URL + path
const BAR = { bg: '#246AB4', color: '#FFFFFF' }
/** Set once the member has been told of disconnected devices. */
export const isLossTold = inBrowser<boolean>('showRecentlyDisconnectedModal')
/** By member, ids of new sources that were announced already. The platform lists them as new until that member connects again. */
const knownNews = inBrowser<Record<string, number[]>>('knownSources', 'device')
const openMember = () => Orvia.services.appStorage.get<UserInfo>('user_info')?.uuid ?? ''

/** Connects devices, apps and record sources through an outside aggregator. */
export class DodirUPIService {
  constructor(private services: Services) {}
  /** `sources` as they were read last. */
  readonly dataModel: { sources?: ConnectedSources } = {}
  #onClose?: () => void
  #onFinish?: (error: unknown, result: ConnectResult) => void

  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** Callers show failures themselves. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  // Connecting

  /** Opens the connect page, and stores what the member has connected or disconnected there. */
  async connect(mode: ConnectMode) {
    const result = await new Promise<ConnectResult | undefined>((resolve) => {
      this.setFunctionPointers(() => resolve(undefined), (_, connected) => resolve(connected))
      this.humanConnect(mode)
    })
    if (result) await this.dodirUPIConnect(result)
  }

  /** Callbacks for the next `humanConnect`, which calls one of them once. */
  setFunctionPointers(onClose: () => void, onFinish: (error: unknown, result: ConnectResult) => void) {
    this.#onClose = onClose
    this.#onFinish = onFinish
  }

  humanConnect(mode: ConnectMode) {
    const { appStorage, commonUtils, deviceService } = this.services
    const { human_api_email, human_api_public_token } = appStorage.get<UserInfo>('user_info') ?? {}
    // Not null: encoded it would be "null", one user shared by all members without an e-mail.
    const clientUserId = human_api_email ?? ''
    const options = {
      clientUserId, clientId: configConstant.DODIRU_API_CLIENT_KEY, mode,
      language: commonUtils.getCurrentLanguageCode(), ...human_api_public_token && { publicToken: human_api_public_token },
    }
    if (deviceService.isMobileApp) return this.#connectOnPhone(options)
    try {
      HumanConnect.open({
        ...options, clientUserId: encodeURIComponent(clientUserId), modal: 1, style: { header: BAR, footer: BAR },
        finish: this.#onFinish, close: this.#onClose,
      })
    } catch (error) {
      commonUtils.captureException(`DodirUPI Connect exception ${JSON.stringify(String(error))}`)
    }
  }

  #connectOnPhone(options: Record<string, string>) {
    const [finished, closed] = [on(externalEndPoints.human_api_finish_url), on(externalEndPoints.human_api_close_url)]
    const query = Object.entries({ ...options, finish_url: finished, close_url: closed })
      .map(([name, value]) => `${name}=${encodeURIComponent(value)}&`).join('')
    let hasFinished = false
    this.services.inAppBrowserService.openUntil(
      `${on(externalEndPoints.human_api_embed_url)}?${query}`,
      (address) => address.startsWith(finished) || address.startsWith(closed),
      (address) => {
        if (!address.startsWith(finished)) return
        hasFinished = true
        this.#onFinish?.(undefined, resultIn(address))
      },
    ).addEventListener('exit', () => { if (!hasFinished) this.#onClose?.() })
  }

  /** Reports the connection to the platform, and keeps the aggregator's token for the member. */
  async dodirUPIConnect(result: ConnectResult) {
    const { appStorage } = this.services
    const answer = await this.#one(endpoints.human_api_connect).post<{ human_api_public_token?: string } | null>(result)
    knownNews.set({ ...knownNews.get(), [openMember()]: [] })
    const user = appStorage.get<UserInfo>('user_info')
    appStorage.set('user_info', { ...user, human_api_public_token: answer?.human_api_public_token ?? user?.human_api_public_token },
      { expires: SESSION_COOKIE_AGE, expirationUnit: 'seconds' })
    return answer
  }

  // What is connected

  async getDodirUPISources(): Promise<ConnectedSources> {
    // An empty answer stands for no sources.
    const sources = onlyNews(await this.#part(endpoints.human_api_sources).ask<ConnectedSources | null>() ?? {} as ConnectedSources)
    this.dataModel.sources = sources
    this.#announce(sources)
    return sources
  }
  #announce({ connected_sources, new_added_sources, reconnected_sources }: ConnectedSources) {
    const [added] = [...new_added_sources, ...reconnected_sources]
    const name = connected_sources?.find(({ id }) => id === added)?.source?.name
    if (!name) return
    this.services.commonUtils.showSuccessToast(
      translate("Thanks for connecting your [[ deviceName ]]. It might take a few minutes for all your data to appear, so don't worry if you don't see it right away",
        { deviceName: Orvia.filters.toTitleCase(name) }),
      translate('Device Connected!'))
  }

  /** Notes the number of devices, and returns whether it has changed. */
  noteSourceCount({ connected_sources }: ConnectedSources) {
    const { appStorage } = this.services
    const [before, now] = [appStorage.get<number>('source_count'), connected_sources?.length ?? 0]
    appStorage.set('source_count', now)
    return typeof before === 'number' && before !== now
  }

  async getDodirUPIMedicalSources() {
    const answer = await this.#part(endpoints.human_api_medical_sources)
      .ask<{ is_medical_terms_accepted: boolean, data: Partial<MedicalSources> | null }>()
    return { ...answer, data: onlyNews(answer.data ?? {}) }
  }
  deleteSourceData = (id: number, flags?: { remove_data: boolean, remove_connection: boolean }) =>
    this.#one(endpoints.delete_source_data, id).remove(flags)

  medicalRecordConsentRequired = () =>
    this.#part(endpoints.medical_record_consent_required).get<{ approval_required: boolean }>()
  acceptMedicalTerms = () => this.#one(endpoints.human_api_medical_terms).post()

  getImmunizationCategories = () => this.#one(endpoints.get_immunization_categories).get<{ id: number, name: string }[]>()
  getImmunizationDoses = (query: { categories: number }) => this.#one(endpoints.get_immunization_dates).get<ImmunizationDose[]>(query)

  forget() { this.dataModel.sources = this.#onClose = this.#onFinish = undefined }
}

/** Leaves out new sources that were announced before, and empty entries of all lists. */
function onlyNews<Sources extends Partial<SourceChanges>>(sources: Sources) {
  const member = openMember()
  const known = knownNews.get()?.[member] ?? []
  const [new_added_sources, reconnected_sources] = [sources.new_added_sources, sources.reconnected_sources]
    .map((ids) => recordsOf(ids).filter((id) => !known.includes(id))) as [number[], number[]]
  const news = [...new_added_sources, ...reconnected_sources]
  if (news.length) knownNews.set({ ...knownNews.get(), [member]: [...known, ...news] })
  const lists = Object.entries(sources).map(([name, list]) => [name, Array.isArray(list) ? recordsOf(list as unknown[]) : list])
  return { ...Object.fromEntries(lists) as Sources, new_added_sources, reconnected_sources }
}

/** The result that an address holds. Its values stay URL-encoded. */
function resultIn(address: string): ConnectResult {
  const value = (name: string) => new RegExp(`[?&]${name}(?:=|(?=&|$))([^&]*)`).exec(address)?.[1]
  return { humanId: value('human_id'), clientId: value('client_id'), sessionToken: value('session_token') }
}

declare module '@/core/orvia' {
  interface Services { dodirUPIService: DodirUPIService }
}
Orvia.service('dodirUPIService', (services) => new DodirUPIService(services))
forgetWithMember({ forget: () => Orvia.services.dodirUPIService.forget() })
