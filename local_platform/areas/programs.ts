/*
 * Serves wellness programs with their challenges, quarters and rewards, and the sign-in page of a
 * partner. Programs are fixed lists of rows, and a row holds no progress of its own: `rowsOf` asks
 * the journeys for it by the challenge's name. `shown` turns a program and its rows into counts
 * and a reward, which the list, the child programs and the details all build on. Finishing a
 * challenge in a journey is therefore enough to change every program that has it.
 */
import type {
  ProgramChallenge, ProgramQuarter, WellnessProgram, WellnessProgramDetail, WellnessProgramList,
} from '@/modules/my_benefits/programs/programsService'
import moment from 'moment'
import type { SampleMember } from '../members'
import { Refusal, Whole } from '../platform'
import type { Asked, Handlers, Platform } from '../platform'
import { outsidePage } from '../outside_page'
import type { Pages } from '../server'
import { at, day } from '../world'
import { bannerAddress } from './files'
import { doneAt, doneInStage, programChallenge } from './journeys'

/**
 * Worked out once when the module loads, and shared by the lists and the quarters.
 */
const YEAR = moment().year()

/** A program's challenge, found by its name in the journey. */
type Row = [order: number, name: string, special?: Partial<ProgramChallenge>]
/**
 * The name is the key to the journey's challenge, so it can't be reworded here alone. Several
 * programs share these rows and so share their progress.
 */
const DOCTOR: Row = [2, 'See your doctor once a year']
const QUESTIONS: Row = [1, 'Answer the heart questionnaire']
const RUN: Row = [3, 'Join the spring run', { time_frame_limited: true }]
const COOK: Row = [2, 'Cook without salt for a week']
const WALK: Row = [1, 'Walk for twenty minutes on five days']
const MEASURE: Row = [3, 'Measure your blood pressure']

/**
 * Both the link of the annual physical and the mark by which `shown` recognises that program.
 */
const PHYSICAL = '/affidavit/physical/'
/**
 * `yearly` and `quarterly` are for use in here; `shown` takes them and the icon off before a
 * program is sent.
 */
interface Program extends WellnessProgram { icon: string, yearly: Row[], quarterly?: Row[] }
/**
 * A program has two numbers: details are asked for by `id`, child programs by `program_id`, which
 * is 100 higher.
 */
const program = (id: number, icon: string, program_name: string, yearly: Row[] = [], special: Partial<Program> = {}): Program =>
  ({ id, icon, program_id: id + 100, program_name, yearly, ...special })

const HEART = program(1, 'heart', 'Healthy Heart', [DOCTOR, QUESTIONS, RUN], { reward_name: '150', quarterly: [COOK, WALK, MEASURE] })
/**
 * Has to come before `NUMBERS`, which joins the rows of both. The doctor's visit is in each of
 * them, so the parent has five challenges and one visit counts for two.
 */
const children = [
  program(21, 'heartbeat', 'Blood Pressure', [DOCTOR, QUESTIONS]), program(22, 'drop', 'Cholesterol and Blood Sugar', [DOCTOR, COOK, MEASURE]),
]
const NUMBERS = program(2, 'gauge', 'Know Your Numbers: Blood Pressure, Cholesterol and Blood Sugar', children.flatMap(({ yearly }) => yearly), {
  reward_name: '75', is_child_programs_exist: true,
})
/**
 * The last three have no rows, so finishing challenges can't earn their reward; their points and
 * dates are the ones given here.
 */
const programs = [
  HEART, NUMBERS,
  program(3, 'moon-stars', 'Sleep Better in Six Weeks', [], {
    reward_name: '75', redirect_to_knowledge_center: true, knowledge_center_url: '/knowledge_center/category/1/section/11/article/112/',
  }),
  program(4, 'stethoscope', 'Annual Physical', [], {
    reward_name: '100', reward_points: 100, completed_at: at(-40), internal_redirect_url: PHYSICAL,
  }),
  program(5, 'syringe', 'Flu Shot', [], { reward_name: '50', reward_points: 50, internal_redirect_url: '/journeys/' }),
]

/**
 * The row's special fields come last and win over those from the journey.
 */
const rowsOf = (asked: Asked, rows: Row[]) => rows.map(([order, name, special]): ProgramChallenge => {
  const { completed_date, id } = programChallenge(asked, name)
  return { id, order, program_challenge_name: name, completed_date, ...special }
})
const isNew = ({ member }: Asked) => member.journey === 'new'
/** A program with all its challenges done has earned its reward. */
function shown(asked: Asked, { icon: _icon, quarterly = [], yearly, ...program }: Program): WellnessProgram {
  // Challenges without a date fall out here, so the length of `dates` is the number completed.
  const dates = rowsOf(asked, [...yearly, ...quarterly]).flatMap(({ completed_date }) => completed_date ?? [])
  const total_challenges = yearly.length + quarterly.length
  // New members get the reward once the physical is signed; others already have it.
  const signed = program.internal_redirect_url === PHYSICAL ? rowsOf(asked, [DOCTOR])[0]!.completed_date : undefined
  // Later spreads win. New members lose the fixed points and date unless the physical is signed,
  // and then a program with all its challenges done gets its reward anyway: six of six in Healthy
  // Heart turn the name "150" into 150 points, dated by the last in sorted order. A total of 0
  // spreads nothing.
  return {
    ...program, total_challenges, completed_challenges_count: dates.length,
    ...isNew(asked) && { reward_points: signed ? program.reward_points : undefined, completed_at: signed ?? undefined },
    ...total_challenges && dates.length === total_challenges && { reward_points: Number(program.reward_name), completed_at: dates.sort().at(-1) },
  }
}

/** How many challenges a quarter asks for, no matter which. */
const GOAL = 4
function quarter(asked: Asked, rows: Row[], quarter_number: number): ProgramQuarter {
  // Months count from 0, so quarter 3 starts at month 6, July, and ends with September.
  const start = moment({ year: YEAR, month: (quarter_number - 1) * 3 })
  const end = start.clone().endOf('quarter')
  // New members have no past: for them even a quarter that has ended shows what they have really
  // done.
  const isOver = end.isBefore() && !isNew(asked)
  const challenges = rowsOf(asked, rows)
  // What `doneInStage` gives counts toward the goal too, so the sum can pass `GOAL` and is capped
  // below.
  const done = challenges.filter(({ completed_date }) => completed_date).length + doneInStage(asked)
  // A quarter that is over shows the full goal, with its challenges dated to its first day except
  // the one of order 2, which stays open. A quarter that hasn't begun has no details available.
  return {
    quarter_number, detail_available: start.isBefore(), quarter_start_date: start.format('YYYY-MM-DD'), quarter_end_date: end.format('YYYY-MM-DD'),
    challenges: challenges.map((row) => isOver ? { ...row, completed_date: row.order === 2 ? null : start.toISOString() } : row),
    total_completed_challenge: isOver ? GOAL : Math.min(done, GOAL), max_completed_challenge_count: GOAL,
  }
}

function detail(asked: Asked, program: Program): WellnessProgramDetail {
  // The counts come from `shown` so that the details agree with the list; they include the
  // quarterly challenges.
  const { completed_challenges_count, program_name, total_challenges } = shown(asked, program)
  const { icon, quarterly, yearly } = program
  return {
    program_title: program_name, completed_challenges_count, total_challenges, time_frame_end: day(-30),
    program_description: '<p>Small steps that your heart will feel. Do them in any order.</p>',
    program_detail_image: bannerAddress(icon),
    yearly_challenges: rowsOf(asked, yearly),
    quarter_challenges_detail: quarterly ? Object.fromEntries([1, 2, 3, 4].map((number) => [number, quarter(asked, quarterly, number)])) : {},
  }
}

/**
 * Anything other than `none` or `one`, also a missing value, means all programs.
 */
const programsOf = ({ member: { wellnessPrograms: extent } }: Asked) => extent === 'none' ? [] : extent === 'one' ? [HEART] : programs

/**
 * Programs without points add 0. A member who isn't new starts at 150, from the physical's 100 and
 * the flu shot's 50; a new one starts at 0 and gets the 100 with the signature.
 */
function listOf(asked: Asked): WellnessProgramList {
  const programs = programsOf(asked).map((one) => shown(asked, one))
  return {
    programs, program_start_year: YEAR, program_end_year: YEAR + 1,
    total_rewards_earned: programs.reduce((sum, { reward_points = 0 }) => sum + reward_points, 0),
  }
}

function found(asked: Asked) {
  // Children are searched as well, since they are not in `programs` but have details of their own.
  const one = [...programs, ...children].find(({ id }) => id === Number(asked.ids[0]))
  if (!one) throw new Refusal(404, { detail: 'Not found.' })
  return detail(asked, one)
}

const employeeOf = (platform: Platform, member: SampleMember) => platform.own(member, 'employee', () => ({ employee_id: '' }))

export const wellnessPrograms: Handlers = {
  'programs.list': { GET: (asked) => asked.ids[0] ? found(asked) : listOf(asked) },
  child_programs: {
    // Compares with `program_id`, here 102, and not with `id`; any other program gets an empty
    // answer.
    GET: (asked): WellnessProgramList => Number(asked.query.program_id) === NUMBERS.program_id ? {
      parent_program_title: NUMBERS.program_name, programs: children.map((one) => shown(asked, one)), program_start_year: YEAR, total_rewards_earned: 0,
    } : {},
  },

  client_member_details: {
    GET: ({ member, platform }) => {
      const { date_of_birth, email, first_name, last_name } = member
      return { full_name: `${first_name} ${last_name}`, date_of_birth, email, ...employeeOf(platform, member) }
    },
    POST: ({ body: { employee_id }, member, platform }) => {
      if (employee_id === '0') throw new Refusal(400, { data: { non_field_errors: ['We don’t know this employee ID.'] } })
      // Changes the member's own object in place, so the next GET returns the new id. A refused id
      // never gets here.
      Object.assign(employeeOf(platform, member), { employee_id })
      return { id: 41 }
    },
  },
  physician_affidavit: { POST: (asked) => doneAt(asked, `/affidavit/${String(asked.body.affidavit_type)}/`) },

  // The partner's sign-in. In the local phone's frame it leads on to the partner's app.
  lifeworks: {
    // The script moves on only inside a frame, where `self` differs from `top`. Opened as a page
    // of its own, it stays and offers the link back to the app.
    POST: () => new Whole(outsidePage('LifeWorks', [{ text: 'Back to the app', to: '/#/lifeworks/' }],
      '<script>if (self !== top) location.replace("/lifeworks-app/?token=of-the-partner")</script>'), 200, { 'Content-Type': 'text/html' }),
  },
}

/**
 * The page that the script above leads to; the key has no leading slash.
 */
export const pages: Pages = { 'lifeworks-app/': () => outsidePage('LifeWorks') }
