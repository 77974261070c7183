import { OV_CONSTANTS } from '@/core/constants'

/** How the platform numbers the kinds of question, and where a question can send members to add something. */
export const questionnaireConstants = {
  member_question_types: {
    multi_select: 1, multi_choice: 2, boolean: 3, single_line_text: 4, phone: 5, email: 6, multi_line_text: 7,
    date: 8, datetime: 9, numeric: 10, decimal: 11, time: 12, ref_multi_choice: 13, ref_multi_select: 14,
  },
  dependency_operators: { AND: 1, OR: 2 },
  title_texts: { quiz_text: 'Quiz' },
  resource_states_map: {
    allergies: 'add_allergy', medicines: 'add_medicine', sources: OV_CONSTANTS.ROUTE_STATES.SOURCES,
  },
}
