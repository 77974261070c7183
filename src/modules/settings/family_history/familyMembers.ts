import type { Choice } from '@/shared/records/choice'

export interface FamilyTreeMember {
  id: number
  first_name: string
  last_name: string
  pic?: string | null
  email?: string | null
  date_of_birth?: string | null
  date_of_death?: string | null
  /** Present if the relative is a Kinfold member, too. */
  kinfold_id?: number | null
}
/** A relative whom the member hasn't entered is an empty record. */
export type FamilySlot = FamilyTreeMember | { id?: undefined }
export interface FamilyHistoryTree {
  father: FamilySlot
  mother: FamilySlot
  paternal_grandfather: FamilySlot
  paternal_grandmother: FamilySlot
  maternal_grandfather: FamilySlot
  maternal_grandmother: FamilySlot
  brother?: FamilyTreeMember[] | null
  sister?: FamilyTreeMember[] | null
}
/** Health details come as they are shown, and each may be missing. */
export interface FamilyMemberDetail {
  first_name: string
  last_name: string
  email?: string | null
  /** In the member's words, such as "Maternal Grandfather". */
  relation: string
  gender_code?: string | null
  /** 2: somebody has filled in the details. */
  details_added_by?: number | null
  race?: string[]
  ethnicity?: string | null
  date_of_birth?: string | null
  gender?: string | null
  weight?: string | number | null
  /** In inches. */
  height?: number | null
  smoker?: string | null
  alcohol?: string | null
  exercise?: string | null
  conditions?: { disease: string, type: string, diagnosis_age: string }[]
}
/** Dates are days, as `ISO_DATE_FORMAT` writes them. */
export interface FamilyMemberEntry {
  first_name: string
  last_name: string
  relation: number
  date_of_birth?: string
  date_of_death?: string
  /** The relative is asked by e-mail to fill in their health history. */
  send_health_questionnaire: boolean
  email?: string
}

interface ListedMember extends FamilyTreeMember {
  /** The relation, for registered members. */
  family_subscriber_relation?: string | number
  /** The relation, for invited members. */
  subscriber_relation?: string | number
}
/** Who may be sent a shared summary. */
export interface FamilyMemberList { registered_members?: ListedMember[] | null, invited_members?: ListedMember[] | null }
/** Somebody for whom a consultation can be requested. */
export interface FamilySelectorChoice {
  id: number
  username: string
  display_text: string
  gender: string
  /** Begins with "+1". */
  phone?: string | null
  state: string
}

interface Diagnosed { id: string | number, value: number }
/** A diagnosis that isn't in the list: `id` is the typed name, `category` the key of its group or "other", `value` the age at diagnosis. */
interface TypedDiagnosis { category: string, id: string, value: number }
export interface FamilyQuestionnaire {
  questionnaire: {
    diseases: { answer: {
      /** Diagnoses to choose from, by the key of their category. */
      options: Record<string, { display_name: string, options: Choice<string | number>[] }>
      /** Ages at diagnosis to choose from. */
      dependent_field_options: Choice[]
      /** Missing until somebody has answered. */
      current_value?: Diagnosed[] | null
    } }
    other_diseases: { answer: { current_value?: TypedDiagnosis[] | null } }
    none_option: { answer: { current_value?: boolean | null } }
  }
  family_member: Pick<FamilyTreeMember, 'first_name' | 'last_name' | 'date_of_birth' | 'date_of_death'>
  member: { first_name: string, last_name: string }
}
export interface FamilyQuestionnaireAnswers {
  diseases: Diagnosed[]
  other_diseases: TypedDiagnosis[]
  detailed_diseases_category: []
  none_option: [{ value: boolean }]
}
