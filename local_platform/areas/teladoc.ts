/*
 * Answers for the visit by phone or video: what a member must have done before, the partner's
 * quiz, and the request for a consultation. `prerequisitesOf` works the state out anew for each
 * request from the sample member, the pharmacies, the health history and what `doneBy` remembers.
 * Handlers that complete a step write to the object of `doneBy`, and the next request for the
 * prerequisites shows it.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { Consultation, ConsultationRequest, TeladocPrerequisites } from '@/modules/my_doctors/talk_to_doctor/teladocService'
import type { QuizDefinition, QuizQuestion } from '@/modules/health_journey/quiz_base/quiz'
import type { SampleMember } from '../members'
import { Refusal } from '../platform'
import type { Asked, Handlers } from '../platform'
import { diagnosisAges, diseaseOptions } from './family_history'
import { relativeIn } from './kinfold'
import { historyToldBy } from './medical_questionnaire'
import { hasCurrentPharmacy } from './pharmacies'
import { quizHandlers, quizHandlersByKey } from './quizzes'

/**
 * What differs from a fully prepared member, who is the default in `prerequisitesOf`.
 */
const prerequisites: Record<Required<SampleMember>['virtualVisits'], Partial<TeladocPrerequisites>> = {
  unprepared: { completed_teladoc_quiz: false, completed_health_history_quiz: false, have_favourite_pharmacy: false },
  unregistered: { teladoc_id: '' },
}

/**
 * Makes a required question on the first page.
 */
const question = (text: string, answer: QuizQuestion['answer']): QuizQuestion => ({ text, required: true, display_page: 1, answer })
/**
 * Keys of `quiz_data` identify the questions. `hld_data` is a mere placeholder here; the GET
 * handler replaces it with the list of diseases.
 */
const quizOfPartner = quizHandlers('teladoc', {
  survey_name: 'Pre Visit Questions', quiz_data: {
    1: question('Do you take any medicines?', { type: 'boolean' }),
    2: question('What would you like to talk about?', {
      type: 'choice', options: ['A cold or the flu', 'A rash', 'Something else'].map((display_text, at) => ({ id: at + 1, display_text })),
    }),
    319: { text: 'medicines', editable: false, answer: { type: 'data' } },
    hld_data: question('Diseases', { type: 'data' }),
  },
})
/** The partner's list of diseases, with those that the member has. */
const diseasesWith = (current_value: unknown[]) => question('Diseases', {
  type: 'data', current_value: {
    diseases: {
      answer: {
        options: { other: { options: Object.values(diseaseOptions()).flatMap(({ options }) => options) } },
        dependent_field_options: diagnosisAges(), current_value,
      },
    },
  },
})
/**
 * Callers assign to the returned object, so it must be the stored one and not a copy.
 */
const doneBy = ({ member, platform }: Asked): Partial<TeladocPrerequisites> => platform.own(member, 'teladoc', () => ({}))

/**
 * Later spreads win, so the order matters: defaults, the sample state, a current pharmacy, the
 * member's own steps, and a completed health history last. An "unprepared" member starts with
 * three times false, and each step turns its own field to true.
 */
const prerequisitesOf = (asked: Asked): TeladocPrerequisites => ({
  teladoc_id: `T-${asked.member.name}`, completed_teladoc_quiz: true, completed_health_history_quiz: true,
  have_favourite_pharmacy: true, charge_for_consultation: 45, show_insurance_id_field: false, is_registered_on_teladoc: true,
  is_mhd_updated: true, member_insurance_id: 'OV20418377', ...asked.member.virtualVisits && prerequisites[asked.member.virtualVisits],
  ...hasCurrentPharmacy(asked) && { have_favourite_pharmacy: true }, ...doneBy(asked),
  ...(quizHandlersByKey.health_history!.GET!(asked) as QuizDefinition).completed && { completed_health_history_quiz: true },
})

export const teladoc: Handlers = {
  teladoc_prerequisites: { GET: prerequisitesOf },
  family_member_teladoc_detail: {
    GET: (asked) => {
      // Swapping the member makes every lookup in `prerequisitesOf` use the relative's data
      // instead of those of the member who asks.
      const known = prerequisitesOf({ ...asked, member: relativeIn(asked) })
      return {
        ...known, is_covered_under_plan: true,
        has_completed_pre_requisites: known.completed_teladoc_quiz && known.completed_health_history_quiz && known.have_favourite_pharmacy,
      }
    },
  },
  teladoc_quiz: {
    GET: (asked) => {
      const quiz = quizOfPartner.GET!(asked) as QuizDefinition
      const told = quiz.quiz_data.hld_data!.answer.current_value as { diseases?: unknown[] } | undefined
      // Diseases saved in this quiz come first, then those from the medical questionnaire. Because
      // of `??`, a saved empty list counts as an answer and isn't filled up again.
      const diseases = told?.diseases ?? historyToldBy(asked).answers?.diseases ?? []
      return { ...quiz, quiz_data: { ...quiz.quiz_data, hld_data: diseasesWith(diseases) } }
    },
    POST: (asked) => {
      // Read by `prerequisitesOf`; the answers themselves are kept by the quiz's own handler.
      doneBy(asked).completed_teladoc_quiz = true
      return quizOfPartner.POST!(asked)
    },
  },
  teladoc_terms: { POST: (asked) => { doneBy(asked).teladoc_terms_accepted = true } },
  teladoc_upload_images: { POST: ({ platform }) => ({ consultation_id: platform.newId() }) },
  teladoc_request_consultation: {
    POST: ({ body, platform }): Consultation => {
      const { phone } = body as unknown as ConsultationRequest
      // A number ending in "00" brings up the refusal; others get a new consultation.
      if (phone.endsWith('00')) {
        throw new Refusal(OV_CONSTANTS.settings.BAD_REQUEST, { phone: ['We can’t reach this number. Please enter another one.'] })
      }
      return { status: { consultation_id: platform.newId(), scheduling: true } }
    },
  },
  update_member_insurance_id: { PUT: (asked) => { doneBy(asked).member_insurance_id = String(asked.body.member_insurance_id) } },
}
