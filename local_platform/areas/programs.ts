import type {
  ProgramChallenge, ProgramQuarter, WellnessProgram, WellnessProgramDetail, WellnessProgramList,
} from '@/modules/my_benefits/programs/programsService'
import moment from 'moment'
import { Refusal, Whole } from '../platform'
import type { Asked, Handlers } from '../platform'
import { outsidePage } from '../outside_page'
import type { Pages } from '../server'
import { at, day } from '../world'
import { pictureAddress } from './files'

const YEAR = moment().year()

const program = (id: number, program_name: string, special: Partial<WellnessProgram> = {}): WellnessProgram =>
  ({ id, program_id: id + 100, program_name, total_challenges: 5, completed_challenges_count: 0, ...special })

const HEART = program(1, 'Healthy Heart', { reward_name: '150', completed_challenges_count: 3 })
const NUMBERS = program(2, 'Know Your Numbers: Blood Pressure, Cholesterol and Blood Sugar', {
  reward_name: '75', completed_challenges_count: 1, is_child_programs_exist: true,
})
const programs = [
  HEART, NUMBERS,
  program(3, 'Sleep Better in Six Weeks', {
    reward_name: '75', redirect_to_knowledge_center: true, knowledge_center_url: '/knowledge_center/category/1/section/11/article/112/',
  }),
  program(4, 'Annual Physical', {
    reward_name: '100', reward_points: 100, completed_at: at(-40), internal_redirect_url: '/affidavit/physical/',
  }),
  program(5, 'Flu Shot', { reward_name: '50', reward_points: 50, internal_redirect_url: '/journeys/' }),
]
const children = [
  program(21, 'Blood Pressure', { total_challenges: 2, completed_challenges_count: 1 }),
  program(22, 'Cholesterol and Blood Sugar', { total_challenges: 3 }),
]

const challenge = (order: number, program_challenge_name: string, special: Partial<ProgramChallenge> = {}): ProgramChallenge =>
  ({ id: 10 + order, order, program_challenge_name, completed_date: null, ...special })

function quarter(quarter_number: number): ProgramQuarter {
  const start = moment({ year: YEAR, month: (quarter_number - 1) * 3 })
  const isOver = start.clone().endOf('quarter').isBefore()
  return {
    quarter_number, detail_available: start.isBefore(),
    quarter_start_date: start.format('YYYY-MM-DD'), quarter_end_date: start.clone().endOf('quarter').format('YYYY-MM-DD'),
    challenges: [
      challenge(2, 'Cook without salt for a week'),
      challenge(1, 'Walk for twenty minutes on five days', { completed_date: at(-3) }),
      challenge(3, 'Measure your blood pressure', { completed_date: isOver ? start.toISOString() : null }),
    ],
    total_completed_challenge: isOver ? 4 : 1, max_completed_challenge_count: 4,
  }
}

const detail = ({ completed_challenges_count, program_name, total_challenges }: WellnessProgram): WellnessProgramDetail => ({
  program_title: program_name, completed_challenges_count, total_challenges, time_frame_end: day(-30),
  program_description: '<p>Small steps that your heart will feel. Do them in any order.</p>',
  program_detail_image: pictureAddress(program_name),
  yearly_challenges: [
    challenge(2, 'See your doctor once a year'),
    challenge(1, 'Answer the heart questionnaire', { completed_date: at(-60) }),
    challenge(3, 'Join the spring run', { time_frame_limited: true, completed_date: at(-5) }),
  ],
  quarter_challenges_detail: program_name === HEART.program_name ? Object.fromEntries([1, 2, 3, 4].map((number) => [number, quarter(number)])) : {},
})

const programsOf = ({ member: { wellnessPrograms: extent } }: Asked) => extent === 'none' ? [] : extent === 'one' ? [HEART] : programs

const listOf = (asked: Asked): WellnessProgramList => ({
  programs: programsOf(asked), program_start_year: YEAR, program_end_year: YEAR + 1, total_rewards_earned: 150,
})

function found(asked: Asked) {
  const one = [...programs, ...children].find(({ id }) => id === Number(asked.ids[0]))
  if (!one) throw new Refusal(404, { detail: 'Not found.' })
  return detail(one)
}

export const wellnessPrograms: Handlers = {
  'programs.list': { GET: (asked) => asked.ids[0] ? found(asked) : listOf(asked) },
  child_programs: {
    GET: ({ query }): WellnessProgramList => Number(query.program_id) === NUMBERS.program_id
      ? { parent_program_title: NUMBERS.program_name, programs: children, program_start_year: YEAR, total_rewards_earned: 0 } : {},
  },

  client_member_details: {
    GET: ({ member: { date_of_birth, email, first_name, last_name } }) =>
      ({ full_name: `${first_name} ${last_name}`, date_of_birth, email, employee_id: '' }),
    POST: ({ body }) => {
      if (body.employee_id === '0') throw new Refusal(400, { data: { non_field_errors: ['We don’t know this employee ID.'] } })
      return { id: 41 }
    },
  },
  physician_affidavit: { POST: () => ({}) },

  // On the phone the partner's own app takes over.
  lifeworks: {
    POST: () => new Whole(outsidePage('LifeWorks', [{ text: 'Back to the app', to: '/#/lifeworks/' }],
      '<script>if (self !== top) location.replace("/lifeworks-app/?token=of-the-partner")</script>'), 200, { 'Content-Type': 'text/html' }),
  },
}

export const pages: Pages = { 'lifeworks-app/': () => outsidePage('LifeWorks') }
