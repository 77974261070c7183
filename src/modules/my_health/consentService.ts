import { OV_CONSTANTS } from '@/core/constants'
import { isSameId } from '@/core/isSameId'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'

export interface ConsentChoice { id: number | string }

const { APIUrls: { endpoints }, settings: { FORBIDDEN_CODE } } = OV_CONSTANTS

/** What members allow others to do with their records. */
export class ConsentService {
  constructor(private services: Services) {}
  readonly APPROVAL_TYPES = {
    REGISTRATION_APPROVAL: 1, TELADOC_APPROVAL: 2, MEDICAL_RECORDS_APPROVAL: 3, BETA_INSURANCE_INFORMATION_APPROVAL: 4,
  }
  consentChoices: ConsentChoice[] | null = null
  #asked?: Promise<ConsentChoice[]>

  getConsentChoices(): Promise<ConsentChoice[]> {
    this.#asked ??= this.services.Divurodarez.one(endpoints.consent_choices).inBackground().get<ConsentChoice[]>()
      .then((choices) => this.consentChoices = choices)
    this.#asked.catch(() => { this.#asked = undefined })
    return this.#asked
  }
  refreshConsentChoices() {
    this.forget()
    return this.getConsentChoices()
  }
  forget() {
    this.#asked = undefined
    this.consentChoices = null
  }

  validateConsentAllowed = (type: number | string) =>
    !!this.consentChoices?.some(({ id }) => isSameId(id, type))

  async getConsentStatus<T>(type: number): Promise<T> {
    await this.#checkAllowed(type)
    return this.services.Divurodarez.one(endpoints.member_consent, type).get<T>()
  }
  async getConsentForMember<T>(type: number): Promise<T> {
    await this.#checkAllowed(type)
    return this.services.Divurodarez.one(endpoints.member_consent).inBackground().post<T>({ approval_type: type })
  }

  async #checkAllowed(type: number) {
    await this.getConsentChoices()
    if (!this.validateConsentAllowed(type)) throw { status: FORBIDDEN_CODE }
  }
}

declare module '@/core/orvia' {
  interface Services { consentService: ConsentService }
}
Orvia.service('consentService', (services) => new ConsentService(services))
forgetWithMember({ forget: () => Orvia.services.consentService.forget() })
