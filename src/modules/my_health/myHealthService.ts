/*
 * Sends the health area's requests for devices, medical history, labs and the member's own
 * diagnoses. Most methods just pass their arguments to an endpoint. The fitness details and the
 * list of wellness sources are also kept in a shared reactive model, so that screens reading it
 * follow the latest answer. Loading the module registers the service and hands its `forget` to
 * `forgetWithMember`, which is why a plain import is enough to use it.
 */
import { reactive } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import type { Choice } from '@/shared/records/choice'
import type { MedicalHistoryItem } from '@/shared/records/medicalHistory'
import type { WellnessOverview, WellnessSources } from './connected_health/wellness'
import { WellnessCalls } from './connected_health/wellnessCalls'

/** Times are in UTC; `physician` and `practice` are ids. */
export interface MedicalHistoryQuery {
  page?: number
  category?: number[]
  from_date?: string
  to_date?: string
  physician?: number
  practice?: number
  id?: number
}
export interface MedicalHistoryPage { count: number, medical_history: MedicalHistoryItem[] }

export interface MemberDiagnosisBody {
  status: number
  severity: number
  treatment?: string
  /** The day of the diagnosis. */
  diagnosis_end_date: string
  /** Id of a new diagnosis. */
  diagnose?: number
}
export interface MemberDiagnosis {
  status: number
  severity: number
  treatment: string | null
  diagnosis_end_date: string
  /**
   * A diagnosis is read with its name, but sent with an id in `diagnose`.
   */
  diagnose_data: { name: string }
}

/** What the screens of connected devices share. */
export interface WellnessModel {
  fitnessInfo?: WellnessOverview
  wellnessDevices?: WellnessSources
}

const { APIUrls: { endpoints }, MODAL_SIZE, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS

/** A member's health data: devices, medical history, labs and their own diagnoses. */
export class MyHealthService extends WellnessCalls {
  /**
   * Both entries are undefined until their first answer has arrived, and again after `forget`.
   */
  readonly dataModel = reactive<WellnessModel>({})

  /**
   * Replaces the inherited request with one whose answer also lands in `dataModel`. Callers still
   * get the answer itself.
   */
  override getHealthDetails = (query: { timezone_offset: string }) =>
    this.#keep('fitnessInfo', this.part(endpoints.health_id.base).get<WellnessOverview>(query))
  override getWellnessDevices = () =>
    this.#keep('wellnessDevices', this.part(endpoints.wellness_sources).get<WellnessSources>())
  /**
   * Writes only once the request has succeeded. A failure goes on to the caller and leaves the
   * former value in place. If two requests for one key overlap, the answer that arrives last
   * stands.
   */
  async #keep<Key extends 'fitnessInfo' | 'wellnessDevices'>(key: Key, asked: Promise<NonNullable<WellnessModel[Key]>>) {
    return this.dataModel[key] = await asked
  }
  /**
   * Empties the entries but keeps the object, so that screens holding `dataModel` notice the
   * change.
   */
  forget() { this.dataModel.fitnessInfo = this.dataModel.wellnessDevices = undefined }

  markNoConnectedSources = () => this.one(endpoints.mark_no_connected_sources).post({})
  getWellnessChoices = () => this.part(endpoints.wellness_choices).get<{ choices: Choice[] }>()
  /** For devices that can't be connected yet. */
  addConnectedDevices = (devices: { device_name: string, wellness_type: number }[]) =>
    this.one(endpoints.add_connected_device).post(devices)
  dynosenseLogin = (form: object) => this.one(endpoints.dynosense_login).post(form)

  /**
   * A null answer spreads to nothing: `count` is then missing, while `medical_history` is still
   * set from what `recordsOf` makes of undefined. The result is a new object, so the page that
   * came from the cache isn't altered.
   */
  getMedicalHistory = (query: MedicalHistoryQuery = {}) =>
    this.part(endpoints.medical_history).getCached<MedicalHistoryPage | null>(query)
      .then((page) => ({ ...page, medical_history: recordsOf(page?.medical_history) }))
  markLabsVisited = (labId: number) => this.part(endpoints.mark_labs_visited, labId).post()

  getHLDAddChoices = () =>
    this.part(endpoints.hld_add_choices).get<{ status_choices: Choice[], severity_choices: Choice[] }>()
  searchHLD = (query?: object) => this.part(endpoints.search_hld).get<{ id: number, name: string }[]>(query).then(recordsOf)
  addMemberHLD = (body: MemberDiagnosisBody) => this.part(endpoints.member_hld_add).post(body)
  /**
   * Reading and updating a diagnosis use the same endpoint and id, and differ only in the HTTP
   * method.
   */
  getMemberHLDDetail = (id: number) => this.part(endpoints.member_hld_edit, id).get<MemberDiagnosis>()
  updateMemberHLD = (id: number, body: MemberDiagnosisBody) => this.part(endpoints.member_hld_edit, id).put(body)

  /** Introduces the area once, whichever of its screens comes first. Settles when the dialog has ended. */
  async provideGeneralIntro() {
    // There may be no dialog to wait for, in which case this settles at once. If there is one and
    // its result rejects, the rejection reaches the caller.
    const dialog = await this.services.userInteractionService.openExplainerModal(
      USER_INTERACTIONS.SHOW_MY_HEALTH_EXPLAINER_MODAL, {
        templateUrl: templateUrls.simpleExplainerModal, controller: 'MyHealthExplainerModalCtrl', size: MODAL_SIZE.SIZE_400,
      })
    await dialog?.result
  }
}

declare module '@/core/orvia' {
  interface Services { myHealthService: MyHealthService }
}
Orvia.service('myHealthService', (services) => new MyHealthService(services))
// The service is looked up only when something is to be forgotten, not while this module loads.
forgetWithMember({ forget: () => Orvia.services.myHealthService.forget() })
