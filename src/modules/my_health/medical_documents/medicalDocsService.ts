import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'

export interface MedicalDocument {
  id: number
  name: string
  created_at: string
  /** Address of the file. */
  document: string
  /** Only in the answer for a single document. */
  shared_with?: { first_name: string, last_name: string, relationship: string, email: string }[]
}
/** Times are in UTC. */
export interface MedicalDocumentQuery { from_date?: string, to_date?: string, search?: string }
export interface MedicalDocumentShare {
  email: string
  first_name: string
  last_name: string
  relationship: string
  member_medical_doc: number
}
export interface MedicalDocumentAccess { member_medical_doc_share: number, member_medical_doc_share_password: string }
/** Ids of the biometric tests. */
export type DunmoreTestTypes = Partial<Record<'ldl' | 'hdl' | 'cholesterol' | 'triglycerides' | 'glucose', number>>

const { APIUrls: { endpoints } } = OV_CONSTANTS

/** Members' documents, and the biometric results that they hand in. */
export class MedicalDocsService {
  constructor(private services: Services) {}
  #one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** Callers show failures themselves. */
  #part = (path: string, ...more: (string | number)[]) => this.#one(path, ...more).inBackground()

  getMedicalDocsOverview = (query: MedicalDocumentQuery = {}) =>
    this.#part(endpoints.medical_docs_overview).get<MedicalDocument[]>(query).then(recordsOf)
  searchMedicalDocs = (query: Pick<MedicalDocumentQuery, 'search'>) => this.getMedicalDocsOverview(query)
  getMedicalDocsDetail = (id: number) => this.#part(endpoints.medical_docs_overview, id).get<MedicalDocument>()
  addMedicalDocs = (form: FormData) => this.#one(endpoints.medical_docs_add).post<MedicalDocument>(form)

  medicalDocShare = (body: MedicalDocumentShare) => this.#one(endpoints.medical_doc_share).post(body)
  medicalDocShareDetail = (shareId: number) =>
    this.#part(endpoints.medical_doc_share, shareId).forEverybody().get<{ first_name: string, last_name: string }>()
  medicalDocShareAccess = (body: MedicalDocumentAccess) =>
    this.#one(endpoints.medical_doc_share_access).forEverybody().post<{ document: string }>(body)

  submitBiometrics = (body: object) => this.#one(endpoints.submit_biometric).post(body)
  getDunmoreTestTypes = () => this.#part(endpoints.dunmore_test_types).get<DunmoreTestTypes>()
  getPhysicianAffidavitDoctorName = () =>
    this.#part(endpoints.physical_affidavit_physician).get<{ physician_name: string | null } | null>()
}

declare module '@/core/orvia' {
  interface Services { medicalDocsService: MedicalDocsService }
}
Orvia.service('medicalDocsService', (services) => new MedicalDocsService(services))
