/*
 * Plays the health journey: challenges in levels and stages, the points and badges they earn, a
 * quiz, and care needs. Each member has one Journey object, built on first use from the sample
 * lists and then changed in place. Completion runs through `completing`, whether it starts from a
 * button, a quiz or an action elsewhere in the app, so that points, badge and level follow from
 * one place. Care needs are kept apart and find their challenges by a sub-class id.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type {
  CareNeedChallenge, CareNeedDetail, CareNeedWithChallenges, ChallengePage, ChallengeQuizAnswer, ChallengeQuizQuestion,
  ChallengeQuizResult, JourneyBadge, JourneyChallenge, JourneyDetail, MemberJourney, MemberStageChallenge,
} from '@/modules/health_journey/journeysService'
import type { LatestStageChallenge } from '@/modules/health_journey/quizService'
import type { SampleMember } from '../members'
import { Refusal, Whole } from '../platform'
import type { Asked, Handlers, Whose } from '../platform'
import { at, day } from '../world'
import { drawingAddress, illustrationAddress } from './files'
import { accountOf, badgesOf, earn, earnedBy, goalOf, levels, winFirstBadge } from './rewards'

const { images, MANUAL_COMPLETION_PROCESS, PLAYER_VIMEO_URL, QUIZ_COMPLETION_PROCESS, YOUTUBE_URL } = OV_CONSTANTS

/** Identities of the questionnaires in `questionnaires.ts`. */
export const QUESTIONNAIRES = {
  bloodPressure: '2b0c6a1e-0001', everyKind: '2b0c6a1e-0002', sections: '2b0c6a1e-0003', medicines: '2b0c6a1e-0004',
  archived: '2b0c6a1e-0005', checkIn: '2b0c6a1e-0006', notice: '2b0c6a1e-0007', completion: '2b0c6a1e-0008',
  dismissal: '2b0c6a1e-0009', skippedDose: '2b0c6a1e-0010', assessment: '2b0c6a1e-0011',
}

const JOURNEY = 1
/**
 * The place of a member who isn't new. The open samples are put at this level and stage, and the
 * finished past is computed from it, so changing either number changes how many past challenges
 * there are.
 */
const LEVEL = 2
const STAGE = 3
const STAGES = 4
/** Id of the care need "flu shot". */
const CARE_NEED = 1
/**
 * Samples name these by key, and the number is sent as completion_method.
 */
const BY = { QUIZ: 101, ACTION: 102, LINK: 103, HAND: 104, QUIZ_OR_ACTION: 105, QUIZ_OR_LINK: 106, ACTION_OR_LINK: 107, ALL: 108 }
/** For challenges that are completed by an action elsewhere in the app. */
const ACTION_COMPLETION_PROCESS = 3
/**
 * Exported so that other code can name the same address: `doneAt` finds the eye exam challenge by
 * comparing this text exactly.
 */
export const EYE_EXAM = '/medical/find-doctor/'
const VIDEO = 1
const PICTURE = 3

/**
 * The last part holds whatever differs from the defaults in `challengeOf`, which is why it may be
 * empty.
 */
type Sample = [name: string, teaser: string, points: number, icon: string, challenge: Partial<JourneyChallenge>]

const transcript = (topic: string) => `<p>Welcome. In the next four minutes we talk about ${topic}.</p>
<p>Take your time, and stop the video whenever you like. If something does not feel right for you, ask your care team first.</p>`
/**
 * Where a sample spreads this and then sets its own challenge_content, the later one replaces the
 * whole object, so it has to repeat the transcript.
 */
const clip = (topic: string, video_url: string): Partial<JourneyChallenge> => ({
  challenge_content_type: VIDEO, video_url, challenge_content: { video_transcript: transcript(topic) },
})

/** Every way to complete a challenge, and every kind of picture and video. */
const special: Sample[] = [
  ['Walk This Week', 'Walk for twenty minutes on five days.', 25, 'sneaker-move', {
    completion_method: BY.HAND, ...clip('walking', '/videos/welcome'),
  }],
  ['Measure Your Blood Pressure at Home', 'Four minutes of video: how to sit, where the cuff goes and when to measure.', 50, 'heartbeat', {
    completion_method: BY.QUIZ, challenge_questionnaire: QUESTIONNAIRES.bloodPressure,
    ...clip('measuring your blood pressure', `https://${PLAYER_VIMEO_URL}/video/100000001`),
    challenge_content: { video_transcript: transcript('measuring your blood pressure'), quiz_button_text: 'Take the Quiz' },
    content_provider: {
      logo: images.orvia_logo, disclaimer: '<p>This video does not replace the advice of your care team.</p>',
      copyright_text: '&copy; Orvia Health',
    },
  }],
  ['Know Your Numbers', 'Blood pressure, blood sugar, cholesterol: answer a few questions and see what yours mean.', 75, 'gauge', {
    completion_method: BY.QUIZ, challenge_questionnaire: QUESTIONNAIRES.sections, challenge_content_type: PICTURE, image: illustrationAddress('gauge'),
  }],
  ['Schedule Your Yearly Eye Exam', 'Diabetes can change your eyes before you notice. A short exam finds it early.', 150, 'eye', {
    completion_method: BY.ACTION_OR_LINK, internal_action_url: EYE_EXAM, show_toaster: true,
    internal_action_button_text: 'Find an Eye Doctor', intra_app_redirection_url: '/appointments/upcoming/', button_text: 'See Your Appointments',
  }],
  ['Tell Us Who to Call in an Emergency', 'Add one person whom your care team can reach at any time of the day.', 25, 'phone', {
    completion_method: BY.ACTION, internal_action_url: '/quiz/health-history/', internal_action_button_text: 'Open Your Health Portrait', show_toaster: true,
  }],
  ['Go Through Your Medicines With a Pharmacist', 'Bring everything you take, vitamins as well, and ask what belongs together.', 100, 'pill', {
    completion_method: BY.QUIZ_OR_LINK, challenge_questionnaire: QUESTIONNAIRES.medicines,
    intra_app_redirection_url: '/medications-pharmacies/', button_text: 'See Your Medicines',
  }],
  ['Add Your Allergies', 'Whoever treats you sees them at once.', 50, 'flower', {
    completion_method: BY.QUIZ_OR_ACTION, challenge_questionnaire: QUESTIONNAIRES.everyKind,
    internal_action_url: '/health-id/allergies/', internal_action_button_text: 'Open Your Allergies', show_toaster: true,
  }],
  ['Get to Know Orvia', 'A short film shows what is where.', 10, 'compass', {
    completion_method: BY.LINK, intra_app_redirection_url: '/demo/', button_text: 'Watch the Demo', show_toaster: true,
  }],
  ['Sit Less, Stand More', 'Three stretches for people who work at a desk.', 40, 'person-arms-spread', {
    completion_method: BY.HAND, client_specific_challenge: true, company: 'corwen_logistics',
    ...clip('stretching', `https://${YOUTUBE_URL}/embed/orvia-stretch?rel=0&start=5`),
  }],
  ['Salt &amp; Your Heart', 'Where the salt in our food comes from, and what tastes just as good.', 40, 'heart', {
    completion_method: BY.ALL, internal_action_url: '/health-id/labs/', internal_action_button_text: 'See Your Labs',
    intra_app_redirection_url: '/support/', button_text: 'Ask a Dietitian', external_url: 'https://www.orvia.example/salt/',
  }],
  ['Are You at Risk for Diabetes?', 'Two questions tell whether a blood test is worth it.', 50, 'drop', {
    completion_method: BY.ACTION, internal_action_url: '/quiz/prediabetes-survey/', internal_action_button_text: 'Answer Two Questions',
  }],
]

const TOPICS = [
  ['Sleep', 'bed'], ['Drinking Enough Water', 'pint-glass'], ['Healthy Snacks', 'carrot'], ['Your Feet', 'footprints'], ['Your Back', 'chair'],
  ['Stress', 'flower-lotus'], ['Sun and Skin', 'sun'], ['Hand Washing', 'hand-soap'], ['Flu Season', 'thermometer'], ['Reading Food Labels', 'jar-label'],
  ['Strong Bones', 'bone'], ['Your Teeth', 'tooth'], ['Walking After Dinner', 'sneaker-move'], ['Quiet Evenings', 'moon-stars'],
  ['Cooking at Home', 'cooking-pot'], ['Safe Medicines', 'pill'], ['Your Next Checkup', 'stethoscope'],
] as const
/**
 * Makes three challenges of each topic: 17 topics give 51 samples. The quizzes among them name no
 * questionnaire.
 */
const ofTopic = ([topic, icon]: typeof TOPICS[number]): Sample[] => [
  [`${topic}: What Helps`, 'Two minutes to read, with three things that are easy to start today.', 20, icon, { completion_method: BY.HAND }],
  [`${topic}: What Do You Know?`, 'Three questions. Wrong answers are fine: each comes with an explanation.', 30, icon, { completion_method: BY.QUIZ }],
  [`${topic}: Try It for a Week`, 'Choose one small thing, do it on seven days, and tell us that you did.', 60, icon, { completion_method: BY.HAND }],
]
/**
 * The order decides the ids. The 11 special samples come first and take 11 to 21, and the topics
 * follow up to 72. A sample inserted in the middle shifts the ids of those behind it, and may also
 * change which ones are repeated as past challenges.
 */
const samples = [...special, ...TOPICS.flatMap(ofTopic)]

/** Challenges of wellness programs, and how many days ago they were done. They belong to no stage. */
const ofPrograms: [sample: Sample, daysAgo?: number][] = [
  [['Answer the heart questionnaire', 'Ten questions tell how your heart is doing.', 50, 'heart', {}], 60],
  [['See your doctor once a year', 'A checkup finds what you don’t feel yet. Sign that you have been there.', 100, 'stethoscope', {
    completion_method: BY.ACTION, internal_action_url: '/affidavit/physical/', internal_action_button_text: 'Sign the Affidavit', show_toaster: true,
  }]],
  [['Join the spring run', 'Two miles through the park, as fast as you like.', 75, 'sneaker-move', {}], 5],
  [['Walk for twenty minutes on five days', 'Alone, or with a neighbor.', 25, 'footprints', {}], 3],
  [['Cook without salt for a week', 'Herbs, lemon and garlic taste just as good.', 40, 'cooking-pot', {}]],
  [['Measure your blood pressure', 'Have it measured with your next screening, and send us the results.', 25, 'heartbeat', {
    completion_method: BY.ACTION, internal_action_url: '/dunmore-program-biometrics/', internal_action_button_text: 'Send Your Results', show_toaster: true,
  }]],
]

/**
 * The three ranges of ids must not overlap, since `find` returns the first match: samples have 11
 * to 72, program challenges 901 to 906, past ones 1000 to 1023.
 */
const FIRST_COPY = 11
const FIRST_OF_PROGRAMS = 901
/** The id of the member's own copy of a challenge. */
const copyOf = (challengeId: number) => challengeId + FIRST_COPY - 1

/**
 * The sample's own fields override the default way of completion, but not the name or the icon,
 * which come after them. A name that begins with 'Flu' ties the challenge to the care need: this
 * holds for the three of 'Flu Season'. Renaming that topic would leave the care need without
 * challenges.
 */
const challengeOf = ([name, teaser, points, icon, challenge]: Sample, id: number, level = LEVEL, stage = STAGE): MemberStageChallenge => ({
  id, points, level, stage, description: teaser, teaser: `<p>${teaser}</p>`, my_health_journey_id: JOURNEY, completed_date: null,
  html_description: `<p>${teaser}</p><p>Your answers go to your care team only if you say so.</p>`,
  challenge_sub_class: { id: name.startsWith('Flu') ? CARE_NEED : null },
  challenge: { completion_method: BY.HAND, ...challenge, name, icon: drawingAddress(icon) },
})

/**
 * `deferred` maps a challenge id to the moment of deferral, written as `now` writes it.
 * `isToldOfFew` remembers that the dialog about few remaining challenges was shown.
 */
interface Journey { challenges: MemberStageChallenge[], deferred: Map<number, string>, isToldOfFew?: boolean }

function pastChallenges() {
  // Counts the stages behind the member: one full level of 4 plus 2 stages of the second level
  // make 6, numbered 0 to 5.
  const stages = Array.from({ length: (LEVEL - 1) * STAGES + STAGE - 1 }, (_, place) => place)
  // Four challenges for each stage. Stage 5, place 2 takes sample 22 and id 1022, lands in level
  // 2, stage 2, and was completed 28 days ago (-90 + 60 + 2). The dates rise along the list, which
  // levelDetail needs to find the end of a stage. The remainder starts the samples over if there
  // should be more stages than they fill.
  return stages.flatMap((stage) => [0, 1, 2, 3].map((place) => ({
    ...challengeOf(samples[(stage * 4 + place) % samples.length]!, 1_000 + stage * 4 + place, Math.floor(stage / STAGES) + 1, stage % STAGES + 1),
    completed_date: at(-90 + stage * 12 + place), completion_process: place % 2 ? MANUAL_COMPLETION_PROCESS : QUIZ_COMPLETION_PROCESS,
  })))
}
/**
 * A new member gets just the program challenges, all of them open. These have level 0 and stage 0,
 * by which other functions tell them from the challenges of a stage.
 */
const startOf = ({ journey }: SampleMember): Journey => ({
  challenges: [
    ...journey === 'new' ? [] : [...samples.map((sample, place) => challengeOf(sample, FIRST_COPY + place)), ...pastChallenges()],
    ...ofPrograms.map(([sample, daysAgo], place) =>
      ({ ...challengeOf(sample, FIRST_OF_PROGRAMS + place, 0, 0), completed_date: daysAgo && journey !== 'new' ? at(-daysAgo) : null })),
  ],
  deferred: new Map(),
})
/**
 * Returns the kept object, not a copy. Completing, deferring and the dialog flag all write to it.
 */
const journeyOf = ({ member, platform }: Whose) => platform.own(member, 'journey', () => startOf(member))

const isOpen = ({ completed_date }: MemberStageChallenge) => !completed_date
/**
 * UTC time with a space in the middle and no zone letter. It is compared as text with the
 * initial_datetime of a request, so both must be written the same way.
 */
const now = () => new Date().toISOString().replace('T', ' ').replace('Z', '')
/** Deferred challenges move to the end when the list is loaded anew, but not while its further pages load. */
export function openChallenges(asked: Asked) {
  const { challenges, deferred } = journeyOf(asked)
  // Compares the time of deferral with the time the list was first loaded. If it was loaded at
  // 10:00 and a challenge is deferred at 10:05, page 2 still asks with 10:00 and the challenge
  // keeps its place, so no entry slips between pages. Without initial_datetime the present moment
  // counts, and earlier deferrals move to the end.
  const isDeferred = ({ id }: MemberStageChallenge) => deferred.has(id) && deferred.get(id)! < (asked.query.initial_datetime ?? now())
  // Stage 0 is falsy, which keeps the program challenges out of the list.
  const open = challenges.filter((one) => isOpen(one) && one.stage)
  // Both filters keep the order of the list, so deferred challenges stand in their original order
  // and not in that of their deferral.
  return [...open.filter((one) => !isDeferred(one)), ...open.filter(isDeferred)]
}
/**
 * Searches all challenges, finished and program ones included. Ids are compared as text because
 * they arrive in the address.
 */
function find(asked: Asked, id = asked.ids[0]) {
  const challenge = journeyOf(asked).challenges.find((one) => String(one.id) === id)
  if (!challenge) throw new Refusal(404, { detail: 'There is no such challenge.' })
  return challenge
}
/**
 * Gives the next page as a query string. With 62 challenges and 25 to a page, page 2 answers
 * '?page=3' and page 3 answers null.
 */
function pageOf(challenges: MemberStageChallenge[], { query }: Asked): ChallengePage {
  const [page, size] = [Number(query.page ?? 1), Number(query.page_size ?? 25)]
  const results = challenges.slice((page - 1) * size, page * size)
  return { results, next: page * size < challenges.length ? `?page=${page + 1}` : null }
}
/**
 * Looks at names alone, ignoring case. Without a search text each open challenge matches.
 */
const found = (asked: Asked) => openChallenges(asked)
  .filter(({ challenge }) => challenge.name.toLowerCase().includes((asked.query.search_text ?? '').toLowerCase()))

/**
 * The position of the highest level reached, or -1 below the first one. This takes the levels to
 * be sorted by rising points.
 */
const rankAt = (points: number) => levels.findLastIndex((level) => level.points <= points)

/** Completes a challenge. Also returns the badges and the level that this has earned. */
export function completing(asked: Asked, mscId: unknown, completion_process: number, answer?: unknown) {
  // The id may come as a number or as text. An unknown one is refused here, before anything is
  // changed.
  const challenge = find(asked, String(mscId))
  // The caller's own answer takes precedence. Without one, the challenge itself is returned, and
  // it shows the completion because it is changed in place below.
  const data = answer ?? challenge
  // A quiz that is answered again earns nothing.
  if (!isOpen(challenge)) return new Whole({ data })
  // Has to be read before `earn` adds the points, or a rise in level could not be noticed.
  const before = rankAt(earnedBy(asked))
  Object.assign(challenge, { completed_date: at(0), completion_process })
  // Names are stored as HTML, whereas the entry in the account gets plain text: 'Salt &amp; Your
  // Heart' is booked as 'Salt & Your Heart'.
  earn(asked, challenge.challenge.name.replace('&amp;', '&'), challenge.points ?? 0)
  const rank = rankAt(earnedBy(asked))
  // The level is included only when this challenge lifted the member to a higher one. If the rank
  // was -1 before, reaching the first level counts as a rise too.
  return new Whole({
    data, completed_challenges: [challenge], badge_ids: winFirstBadge(asked),
    ...rank > before && { achieved_level_details: levels[rank] },
  })
}

/** Completes the open challenge that leads to this address, if there is one. */
export function doneAt(asked: Asked, address: string, answer?: unknown) {
  // Takes the first open match, by either of the two in-app addresses. A member who books an eye
  // exam thus completes that challenge once; the next time no open one is left.
  const challenge = journeyOf(asked).challenges.find((one) =>
    isOpen(one) && [one.challenge.internal_action_url, one.challenge.intra_app_redirection_url].includes(address))
  // Without a match the answer comes back unchanged, so a caller can return the result as it is in
  // both cases.
  return challenge ? completing(asked, challenge.id, ACTION_COMPLETION_PROCESS, answer) : answer
}

/**
 * The name must match exactly, and the caller must know that it exists: the assertion hides an
 * undefined result from the type checker.
 */
export const programChallenge = (asked: Asked, name: string) =>
  journeyOf(asked).challenges.find(({ challenge, stage }) => !stage && challenge.name === name)!
/**
 * Checks the level as well, because the finished past also contains a stage 3, in level 1.
 */
export const doneInStage = (asked: Asked) =>
  journeyOf(asked).challenges.filter((one) => one.level === LEVEL && one.stage === STAGE && !isOpen(one)).length

function levelDetail(asked: Asked): JourneyDetail {
  const { challenges } = journeyOf(asked)
  const earned = earnedBy(asked)
  const [current_level, current_stage] = asked.member.journey === 'new' ? [1, 1] : [LEVEL, STAGE]
  // A missing level, 0 or text that isn't a number falls back to the member's current level.
  const level_number = Number(asked.query.level) || current_level
  // The stages to list as passed. A lower level has all four behind it, while the current one has
  // those before the current stage: at stage 3 these are 1 and 2. A new member gets none.
  const passed = Array.from({ length: level_number < current_level ? STAGES : current_stage - 1 }, (_, place) => place + 1)
  // Keeps the order of the list, so the last entry of a past stage is also the latest, and its
  // date serves as the date of the stage.
  const doneIn = (stage: number) => challenges.filter((one) => one.level === level_number && one.stage === stage && !isOpen(one))
  const rank = rankAt(earned)
  // The level depends on all points ever earned, while current_points is what the account holds
  // now. Below the first level the rank is -1: current_level is then empty and next_level is the
  // first one. At the top, next_level is empty.
  return {
    current_level, current_stage, stages_per_level: STAGES,
    level: {
      level_number, stages: Object.fromEntries(passed.map((stage) =>
        [stage, { completed_date: doneIn(stage).at(-1)?.completed_date, challenges: doneIn(stage) }])),
    },
    current_points: accountOf(asked).points, min_reward_redeem_points: 500,
    targeted_reward: goalOf(asked),
    level_details: { current_level: levels[rank] ?? {}, next_level: levels[rank + 1] ?? {}, total_earned_points: earned },
  }
}

// A challenge's quiz in the older format

const quiz: ChallengeQuizQuestion[] = [
  {
    id: 3, question: 'Which of these help you to start something new?', answers: [
      { id: 31, answer: 'A fixed time' }, { id: 32, answer: 'A small first step' }, { id: 33, answer: 'Somebody who joins in' },
      { id: 34, answer: 'Being hard on yourself' },
    ],
  },
  { id: 7, question: 'How long does it take until something is a habit?', answers: [{ id: 71, answer: 'About two months' }, { id: 72, answer: 'Three days' }] },
  { id: 9, question: 'What would you like to try first?', answers: [{ id: 91, answer: 'Something in the morning' }, { id: 92, answer: 'Something in the evening' }] },
]
/**
 * Question 9 is left out on purpose of the results below: it asks for a preference, so there is no
 * right answer to list.
 */
const RIGHT: Record<number, number[]> = { 3: [31, 32, 33], 7: [71] }

function quizResults({ ids, member, platform }: Asked): ChallengeQuizResult[] {
  // Uses the same key as the POST handler of quiz_questions. Before anything is answered the
  // results are empty.
  const given = platform.own<ChallengeQuizAnswer[]>(member, `quiz ${ids[0]}`, () => [])
  return given.flatMap(({ question: id, answers }) => {
    // Takes for granted that answers refer to questions of the quiz above.
    const question = quiz.find((one) => one.id === id)!
    const right = RIGHT[id]
    // Gives one row for each right answer, or for each given one where none is right. All rows of
    // a question share one verdict, which demands the complete set: answering question 3 with 31
    // and 32 gives three rows, each marked wrong. Question 9 answered with 91 gives a single row
    // with no_correct_answer set.
    return (right ?? answers).map((answer) => ({
      question, no_correct_answer: !right, is_correct: !!right && right.length === answers.length && right.every((one) => answers.includes(one)),
      correct_answer: {
        answer: question.answers.find((one) => one.id === answer)?.answer,
        message: id === 7 ? 'For some it is three weeks, for others half a year.' : undefined,
      },
    }))
  })
}

// Care needs

interface CareNeed { id: number, title: string, date: string, due_date: string, is_verifying?: boolean }
/**
 * Members without full records start with no care needs, so the handlers further down refuse them
 * with 404.
 */
export const careNeedsOf = ({ member, platform }: Asked) => platform.own(member, 'care needs', (): CareNeed[] =>
  member.records === 'full' ? [{ id: CARE_NEED, title: 'Flu Shot', date: at(-40), due_date: day(24) }] : [])
/**
 * Presents the same list twice in different shapes. A care need that awaits verification still
 * appears in both.
 */
export const summaryCareNeeds = (asked: Asked) => ({
  care_needs: { challenges: careNeedsOf(asked).map(({ date, id, title }) => ({ care_need_id: id, care_need_title: title, date })) },
  eligible_care_needs: careNeedsOf(asked).map(({ due_date, id, title }) => ({ id, title, due_date })),
})
function findCareNeed(asked: Asked) {
  const careNeed = careNeedsOf(asked).find(({ id }) => String(id) === asked.ids[0])
  if (!careNeed) throw new Refusal(404)
  return careNeed
}
/** A care need that the member reports as done stays until it is verified. One that doesn't apply is removed. */
export function answerCareNeed(asked: Asked, careNeedId: unknown, isDone: boolean) {
  const careNeeds = careNeedsOf(asked)
  // Takes the id from an answer rather than from the address, hence the conversion. An id that
  // isn't found is ignored without a refusal, so dismissing the same care need twice does no harm.
  const place = careNeeds.findIndex(({ id }) => id === Number(careNeedId))
  if (place < 0) return
  if (isDone) careNeeds[place]!.is_verifying = true
  else careNeeds.splice(place, 1)
}
/**
 * Replaces the completion date by a plain yes or no. Challenges are matched across all levels and
 * stages.
 */
function careNeedChallenges(asked: Asked): CareNeedChallenge[] {
  const { id } = findCareNeed(asked)
  return journeyOf(asked).challenges.filter(({ challenge_sub_class }) => challenge_sub_class?.id === id)
    .map(({ completed_date, ...challenge }) => ({ ...challenge, is_completed: !!completed_date }))
}
/**
 * Used by both care need handlers: one spreads it into its answer, the other nests it under
 * redirect_button_data.
 */
const careNeedAction = {
  is_button_visible: true, button_text: 'Schedule Appointment', button_url: '/find-a-doctor/', is_internal_url: true,
  is_extra_info_visible: true, extra_info: '<p>Many pharmacies give flu shots without an appointment.</p>',
}

const myJourneys: MemberJourney[] = [{ id: JOURNEY, name: 'Health Journey' }]

export const journeys: Handlers = {
  journeys_list: { GET: () => myJourneys },
  badges_list: { GET: (asked): JourneyBadge[] => badgesOf(asked) },
  'journey_challenge.current_stage_detail': { GET: (asked) => pageOf(openChallenges(asked), asked) },
  'journey_challenge.level_completed_stages': { GET: levelDetail },
  'journey_challenge.challenge_search': { GET: (asked) => pageOf(found(asked), asked) },
  'journey_challenge.challenge_typeahead': {
    // Suggests at most ten names, in the order of the open list.
    GET: (asked) => found(asked).slice(0, 10).map(({ id, challenge }) => ({ id, name: challenge.name })),
  },
  'journey_challenge.update_low_challenge_modal': {
    POST: (asked) => {
      const journey = journeyOf(asked)
      // The dialog praises members for what they have done. New members have done nothing, so they don't see it.
      const show_modal = !journey.isToldOfFew && asked.member.journey !== 'new' && openChallenges(asked).length < 5
      // Set only once the dialog is really shown, so a request that comes too early doesn't use it
      // up. With 62 open challenges at the start, 58 must be completed before fewer than 5 are
      // left.
      journey.isToldOfFew ||= show_modal
      return { show_modal, modal_sequence: 0 }
    },
  },
  get_eligible_msc_id: {
    // The address holds the id of the challenge, not of the member's copy: 1 stands for 11. The
    // answer is null if that copy is completed or doesn't exist, as for a new member.
    GET: (asked) => ({ msc_id: openChallenges(asked).find(({ id }) => id === copyOf(Number(asked.ids[0])))?.id ?? null }),
  },
  'journey_challenge.base': { GET: (asked) => find(asked) },
  'journey_challenge.get_latest_stage_challenge': {
    GET: (asked): LatestStageChallenge => {
      const challenge = find(asked)
      // Exactly one of the two keys is present, which tells the caller whether the challenge can
      // still be done.
      return isOpen(challenge) ? { latest_eligible_msc_id: challenge.id } : { latest_completed_msc_id: challenge.id }
    },
  },
  'journey_challenge.complete_manual': { PUT: (asked) => completing(asked, asked.ids[0], MANUAL_COMPLETION_PROCESS) },
  'journey_challenge.toggle_challenge_deferral': {
    PUT: (asked) => {
      // Refuses an unknown challenge first, and yields the id as a number. The address has it as
      // text, which would be a different key in the map.
      const { id } = find(asked)
      const journey = journeyOf(asked)
      // Deferring again renews the time.
      if (asked.body.toggle_to_defer) journey.deferred.set(id, now())
      else journey.deferred.delete(id)
    },
  },
  'journey_challenge.challenge_feedback': {
    POST: (asked) => {
      // Compared strictly, so the text '1' is refused. The feedback itself is not kept.
      if (![1, 2].includes(asked.body.response as number)) throw new Refusal(400, { response: ['Like or dislike.'] })
      return find(asked)
    },
  },
  'journey_challenge.quiz_questions': {
    // Each challenge gets the same three questions.
    GET: () => quiz,
    POST: (asked) => {
      const kept = asked.platform.own<ChallengeQuizAnswer[]>(asked.member, `quiz ${asked.ids[0]}`, () => [])
      // Replaces the content of the kept array instead of the array itself, because quizResults
      // reads that same one. This also happens when the quiz is repeated, so the results show the
      // latest answers although `completing` then awards nothing.
      kept.splice(0, kept.length, ...asked.body as unknown as ChallengeQuizAnswer[])
      return completing(asked, asked.ids[0], QUIZ_COMPLETION_PROCESS)
    },
  },
  'journey_challenge.quiz_results': { GET: quizResults },

  care_need_challenges: {
    // The care need has three challenges by default: the first two, to read and to answer, go
    // under learning more, and the third, to try for a week, under taking action. Their order in
    // `ofTopic` decides this.
    GET: (asked): CareNeedWithChallenges => ({
      care_need_title: findCareNeed(asked).title, care_need_info_text: 'Our records say that you have not had this season’s flu shot yet.',
      questionnaire_id: QUESTIONNAIRES.dismissal, journey_id: JOURNEY, internal_action_url: '/health-id/clinical/immunization/add/',
      learn_more_challenges: careNeedChallenges(asked).slice(0, 2), take_action_challenges: careNeedChallenges(asked).slice(2),
      ...careNeedAction,
    }),
  },
  care_need_detail: {
    GET: (asked): CareNeedDetail => {
      // While the member's report awaits verification, the completion questionnaire is withheld so
      // that it isn't reported twice. Dismissing stays possible.
      const { is_verifying, title } = findCareNeed(asked)
      return {
        title, shorthand_name: 'flu shot', points: 100, is_verifying, journey_id: JOURNEY,
        challenges: careNeedChallenges(asked), redirect_button_data: careNeedAction,
        completion_questionnaire_id: is_verifying ? undefined : QUESTIONNAIRES.completion, dismissal_questionnaire_id: QUESTIONNAIRES.dismissal,
      }
    },
  },
}
