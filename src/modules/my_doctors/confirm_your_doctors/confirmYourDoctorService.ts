import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { Address } from '@/shared/commonUtils/text/getFullAddress'

const { confirm_your_doctors } = OV_CONSTANTS.APIUrls.endpoints

/** A provider or facility that treats the member, according to the client's data. */
export interface ProviderToConfirm {
  id: number
  /** Key of the answer in `ProviderConfirmation`. */
  member_provider_id: number
  provider_id: number
  provider_name: string
  provider_address?: Address
  is_facility: boolean
}
/** By `member_provider_id`: whether the member knows them. */
export interface ProviderConfirmation { member_practices: Record<string, boolean>, member_physicians: Record<string, boolean> }

export class ConfirmYourDoctorService {
  constructor(private services: Services) {}
  getDoctorsToConfirm = async () =>
    recordsOf(await this.services.Divurodarez.one(confirm_your_doctors).inBackground().get<ProviderToConfirm[] | null>())
  confirmDoctors = (body: ProviderConfirmation) => this.services.Divurodarez.one(confirm_your_doctors).post(body)
}

declare module '@/core/orvia' {
  interface Services { confirmYourDoctorService: ConfirmYourDoctorService }
}
Orvia.service('confirmYourDoctorService', (services) => new ConfirmYourDoctorService(services))
