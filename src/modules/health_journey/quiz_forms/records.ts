export type Id = string | number
export interface Choice { id: Id, display_text: string }
export interface DiseaseOption extends Choice {
  /** Choices of a further question. Without this list members type the answer. */
  choices?: Choice[]
}
interface Category<Option> { display_name: string, options?: Option[] }

// The questionnaire, as the server keeps it

export interface DiseasesQuestion {
  answer: {
    options: Record<string, Category<DiseaseOption>>
    /** `value` is the age at diagnosis, one of `dependent_field_options`. */
    current_value?: { id: Id, value: Id }[]
    dependent_field_options?: Choice[]
  }
}
export interface OtherDiseasesQuestion {
  answer: {
    /**
     * Conditions that the member typed in: `id` is the typed name, `category`
     * the group it belongs to ("other" if none), `value` the age at diagnosis.
     */
    current_value?: { category: string, id: string, value: Id }[]
  }
}
export interface DetailedDiseasesQuestion {
  answer: {
    dependent_field_type?: Record<string, Choice[]>
    current_value?: { id: Id, diagnosis_options?: Id[] }[]
  }
}
export interface SurgeriesQuestion { answer: { options?: Choice[], current_value?: { id: Id, value: string }[] } }
export interface DetailedSurgeriesQuestion {
  answer: {
    options?: Choice[]
    /** By the surgery's id. The keys are "value" and the name of the one further detail to ask, such as `which_bone`. */
    dependent_field_type?: Record<string, Record<string, unknown>>
    current_value?: { id: Id, value: string, detail_description?: string, detail?: string }[]
  }
}
export interface SurgeryCategoriesQuestion {
  answer: {
    dependent_field_type?: Record<string, Choice[]>
    current_value?: { id: Id, surgery_options?: Id[] }[]
  }
}
export interface OtherSurgeriesQuestion { answer: { current_value?: { id: string, value: string }[] } }
export interface AllergiesQuestion {
  answer: {
    options: Record<string, Category<Choice>>
    current_value?: { id: Id, reactions?: Id[] }[]
    dependent_field_options?: Choice[]
  }
}
export type OtherReaction = { allergy_id: Id, reaction_name: string }
export interface OtherAllergiesQuestion { answer: { current_value?: { name: string, reactions?: string }[] } }

export interface MedicalHistoryQuestionnaire {
  diseases: DiseasesQuestion
  other_diseases: OtherDiseasesQuestion
  detailed_diseases_category: DetailedDiseasesQuestion
  surgeries: SurgeriesQuestion
  detailed_surgeries: DetailedSurgeriesQuestion
  detailed_surgeries_category: SurgeryCategoriesQuestion
  other_surgeries: OtherSurgeriesQuestion
  allergies: AllergiesQuestion
  other_reactions: { answer: { current_value?: OtherReaction[] } }
  other_allergies: OtherAllergiesQuestion
  /** Rules for typed names. */
  validation_rules?: {
    allowed_characters_regex?: string
    allowed_characters_regex_error?: string
    pattern_regex?: string
    pattern_regex_error?: string
  }
  completed_medical_quiz?: boolean
}

// The forms, which screens bind to and change in place

/** One row of a group that can grow. */
export interface EntryRow<Model> { id: number, model: Partial<Model> }
export interface Selectable { selected: boolean }

/** `subId` is the typed name, if "Other" is chosen. */
export interface ConditionModel { id: Id, value: Id, subId: string, category: string }
export interface ConditionField extends Selectable {
  /** Key of the category. */
  id: string
  /** Diseases of the category, and "Other". */
  diseases: DiseaseOption[]
  currentValues: EntryRow<ConditionModel>[]
}
/** By the name of the category. */
export type ConditionFields = Record<string, ConditionField>
export interface OtherDisease { id: string, age: Id }

/** By the id of a disease or surgery, and then by the text of the kind. */
export type SubOptionMap = Record<string, Record<string, Selectable & { id: Id }>>

/** `value` is the day on record, which the form doesn't show. */
export interface MonthAndYear { month: number, year: number, value?: string }
export interface SurgeryField extends Selectable {
  id: Id
  /** Some surgeries have one further detail, under its own name. */
  model: Partial<MonthAndYear> & Record<string, string | number | undefined>
  /** Further surgeries of the same kind, such as a second cesarean section. */
  more?: SurgeryField['model'][]
}
/** By the name of the surgery. */
export type SurgeryFields = Record<string, SurgeryField>
export interface OtherSurgery extends MonthAndYear { id: string }

export interface AllergyField extends Selectable {
  /** Key of the allergy's type. */
  id: string
  allergies: (Choice & Selectable & { OtherReaction: EntryRow<{ name: string }>[] })[]
}
/** By the name of the type. */
export type AllergyFields = Record<string, AllergyField>
/** By the id of the allergy. */
export type ReactionMapping = Record<string, (Choice & Selectable)[]>
export interface OtherAllergy { name: string, reaction: string }

/** The request body. Each date is the first day of its month. */
export interface MedicalHistoryPayload {
  diseases: { id: Id, value: Id }[]
  other_diseases: { category: string, id: string, value: Id }[]
  detailed_diseases_category: { id: Id, selected_options: Id[] }[]
  surgeries: { id: Id, value: string }[]
  detailed_surgeries: { id: Id, value: string, [detail: string]: Id }[]
  detailed_surgeries_category: { id: Id, selected_options: Id[] }[]
  other_surgeries: { id: string, value: string }[]
  /** Missing if the form didn't ask about allergies. */
  allergies?: { id: Id, selected_options: Id[] }[]
  other_reactions?: { id: Id, value: string }[]
  other_allergies?: { id: string, value: string }[]
}
