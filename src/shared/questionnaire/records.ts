export type Id = string | number

export interface QuestionnaireAnswerOption {
  id: Id
  /** The answer's text. For one of the member's own records: its title, and the lines below it. */
  answer: string | string[]
  /** Markup, shown once the answer is chosen. */
  message?: string | null
  /** Can't be chosen together with other answers. */
  is_exclusive?: boolean
}

/** The records that a question lets the member choose from, and where to add one. */
export interface QuestionnaireResource { name: string, redirect_state?: string | null, redirect_params?: string | null }

export interface QuestionnaireQuestion {
  id: number
  /** A code of `member_question_types`. */
  question_type: number | string
  /** Markup. */
  question_text: string
  user_instructions?: string | null
  is_optional?: boolean
  /** Limits of the number, or of the text's length. */
  min_value?: number | null
  max_value?: number | null
  answers?: QuestionnaireAnswerOption[]
  /** The question is only asked after these answers: after all of them if the operator is `AND`, otherwise after any of them. */
  questions_dependent_on?: { subsisting_question: { id: number }, dependent_answer: { id: Id } }[]
  dependent_operator?: number | string | null
  section?: LinkedSection | null
  current_value?: string[] | null
  resource?: QuestionnaireResource | null
}

export interface LinkedSection { section: { id: Id, description?: string | null }, priority: number }

export interface QuestionnaireDetail {
  id: number
  title?: string
  questions: QuestionnaireQuestion[]
  max_questions_per_page?: number
  /** Each section has a page of its own. */
  sections_applied?: boolean
  linked_sections?: LinkedSection[]
  /** Markup, to be read first. */
  user_instructions?: string | null
  start_button_text?: string | null
  /** The member has answered before. */
  is_pre_filled?: boolean
  /** For assessments: a result text follows the answers or, with `exclude_questionnaire`, replaces the questions. */
  has_result_content?: boolean
  exclude_questionnaire?: boolean
}

/** The token in its headers goes back with the answers. */
export interface QuestionnaireReply { data: QuestionnaireDetail, headers: Headers }

export interface QuestionnaireAnswersBody {
  quiz_data: { question: number, answers: Id[] }[]
  member_stage_challenge_id?: number
  care_need_id?: number
}

/** An answered question, as the result page shows it. */
export interface QuestionnaireResponseItem {
  question_text: string
  has_correct_answer?: boolean
  correctly_responded?: boolean
  answers: { answer: string, message?: string | null }[]
}

export interface SubmittedQuestionnaire {
  response_data: QuestionnaireResponseItem[]
  remaining_challenges_count?: number
}

export interface QuestionnaireResultContent {
  content?: string
  button_text?: string
  score?: number
  button_urls?: { mychart_symptom_checker_url?: string, tidra_symptom_checker_url?: string }
}
