import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { Orvia } from '@/core/orvia'
import { markup, Markup, translateMarkup } from '@/core/texts/markup'
import { covidResult } from './covidAdvice'
import { totalOf } from './quiz'
import type { Answers, Asked } from './quiz'

/* Results that some quizzes show. The app works them out itself. */

const {
  DIABETES_QUIZ_SCORE, HEALTH_ADVICE_LINKS: { SOCIAL_SERVICES }, HEALTH_FOLLOW_UP_SURVEY_SECOND_QUESTION_ID,
  HEALTH_FOLLOW_UP_SURVEY_SECOND_QUESTION_YES_RESPONSE, HEALTH_FOLLOW_UP_SURVEY_THIRD_QUESTION_ID,
  HEALTH_FOLLOW_UP_SURVEY_THIRD_QUESTION_YES_RESPONSE,
} = OV_CONSTANTS

const paragraphs = (texts: (string | Markup)[]) => new Markup(texts.map((text) =>
  markup`<p>${text instanceof Markup ? text : translateMarkup(text)}</p>`.html).join(''))
const action = (name: string) => markup`<a href="" data-action="${name}">`

// Diabetes

export function hasDiabetesRisk(questions: Asked[], answers: Answers) {
  const points = questions.map(({ answer: { scores }, key }) => scores?.[String(answers[key])] ?? 0)
  return points.reduce((sum, one) => sum + one, 0) >= DIABETES_QUIZ_SCORE
}
const diabetes = (questions: Asked[], answers: Answers) => paragraphs([
  'Thank you for completing the Diabetes Assessment.',
  ...hasDiabetesRisk(questions, answers) ? [
    'Based on your answers, you are at an increased risk for having Type 2 Diabetes. Only your doctor can tell for sure if you do have Type 2 Diabetes or Prediabetes. Talk to your doctor to see if additional testing is needed. Visit your Health Journey for more Type 2 Diabetes education.',
  ] : ['Based on your answers, you are not at an increased risk for having Type 2 Diabetes. Visit your Health Journey for education on ways you can prevent Type 2 Diabetes.'],
])

// Sleep apnea

const HEIGHT = '1712'
const WEIGHT = '1713'
const OBESE = 30
const METRES_IN_INCH = 0.0254
const KILOGRAMS_IN_POUND = 0.453592

export function hasApneaRisk(questions: Asked[], answers: Answers) {
  const sums: Record<number, number> = { 1: 0, 2: 0, 3: 0 }
  for (const { category_number, key, risk_answers, scores } of questions) {
    if (risk_answers?.includes(answers[key])) sums[category_number!] = (sums[category_number!] ?? 0) + Math.trunc(Number(scores ?? 0))
  }
  const heightQuestion = questions.find(({ key }) => key === HEIGHT)
  const inches = heightQuestion && totalOf(heightQuestion, answers[HEIGHT])
  const isObese = !!inches && Number(answers[WEIGHT]) * KILOGRAMS_IN_POUND / (inches * METRES_IN_INCH) ** 2 > OBESE
  return [sums[1]! >= 2, sums[2]! >= 2, sums[3]! >= 1 || isObese].filter(Boolean).length >= 2
}
const apnea = (questions: Asked[], answers: Answers) => markup`<h2>${translateMarkup('Your Results')}</h2>${paragraphs([
  'Great job completing your Sleep Apnea Assessment!',
  ...hasApneaRisk(questions, answers) ? [
    'Based on your answers, you may have an increased risk for sleep apnea.',
    'Only a doctor can tell for sure, so talk to your doctor about these results and ask if more testing is needed. Pro tip: use your answers from this assessment to guide your conversation.',
    'We\'re happy to schedule an appointment for you, so please let us know via support if you\'d like some assistance.',
  ] : [
    'Based on your answers, you don’t appear to have an increased risk for sleep apnea. Nice!',
    'To confirm with your doctor, talk about your answers to this assessment at your next appointment. In the meantime, visit your Health Journey for more education and tips on staying healthy.',
  ],
])}`

// Depression

const MOODS = ['7c583dfa-a039-11ea-93d9-485f9982f5ab', '00e3a33e-a03a-11ea-93d9-485f9982f5ab']

export const needsDoctorForMood = (answers: Answers) =>
  MOODS.reduce((sum, key) => sum + Math.trunc(Number(answers[key] ?? NaN)), 0) >= 2
const depression = (_: Asked[], answers: Answers) => paragraphs([translateMarkup(needsDoctorForMood(answers)
  ? 'We recommend you schedule an appointment with your primary care doctor (your main doctor) to discuss your results. Please take a moment to call the office and schedule that appointment. Your [[client]] team is here to help you with your emotional as well as your physical health. It’s important to stay connected!'
  : 'Thank you for taking the time to complete this survey. If at any time you feel sad, hopeless, or depressed, you can schedule an appointment to talk to your healthcare provider. Your [[client]] team is here to help with your emotional well-being as well as your physical health.', { client: THEME_CONSTANTS.HEALTH_SYSTEM })])

// Help with everyday needs

const WANTS_HELP = '4110'
const HAS_CONCERNS = '4109'

function socialNeeds(_: Asked[], answers: Answers, hasEmployerProgram?: boolean) {
  const wantsHelp = answers[WANTS_HELP]
  const hasConcerns = !!answers[HAS_CONCERNS]
  if (wantsHelp === undefined) {
    return paragraphs(['Thanks for completing this challenge! If you ever need help with any of these areas, you have someone to turn to: to your healthcare team. They can point you towards helpful resources - they do it all the time, and will keep your conversations private.'])
  }
  if (!wantsHelp && !hasConcerns) {
    return paragraphs(['OK. We’ll just mention that your healthcare team may be able to suggest help if you ever need it. While it can feel a little weird to bring up, they hear about these concerns all the time. And they’ll keep your conversation private.'])
  }
  const call = { aTag: action('goToScheduleCall') }
  return paragraphs([
    wantsHelp
      ? hasConcerns
        ? translateMarkup('OK. You\'re dealing with a lot, and you\'d appreciate help. Please [[aTag]]visit Support[[aTagEnd]] to let us know when it\'s convenient to contact you. To get immediate help:', call)
        : translateMarkup('OK. Please visit [[aTag]]Support[[aTagEnd]] to let us know when it’s convenient to contact you. And here are some resources for you to explore on your own:', call)
      : 'OK. You\'re dealing with a lot. If you’d like to look up information on your own, here are a couple ideas:',
    ...hasEmployerProgram ? [employerLine()] : [],
    wantsHelp
      ? '- Try an internet search for "social services agencies near me" or look up your local health department. They can assist with a lot of different issues.'
      : '- Try an internet search for "social services agencies near me" or look up your local health department. They can assist with areas such as healthcare, nutrition, and housing.',
    markup`${translateMarkup('- Check out this government website with resources and information:')} <a href="${SOCIAL_SERVICES}">${SOCIAL_SERVICES}</a>`,
  ])
}
const employerLine = () => translateMarkup(
  '[[aTag]]- Learn more about your employee assistance program (EAP).[[aTagEnd]] This is a benefit provided by [[client]]. They provide free, confidential services.',
  { aTag: action('knowledgeCenterArticle'), client: Orvia.rootScope.companyName })

function followUp(_: Asked[], answers: Answers) {
  const wantsHelp = answers[HEALTH_FOLLOW_UP_SURVEY_SECOND_QUESTION_ID] === HEALTH_FOLLOW_UP_SURVEY_SECOND_QUESTION_YES_RESPONSE
  const wantsResources = answers[HEALTH_FOLLOW_UP_SURVEY_THIRD_QUESTION_ID] === HEALTH_FOLLOW_UP_SURVEY_THIRD_QUESTION_YES_RESPONSE
  return paragraphs([
    'Thank you for completing this survey.',
    ...wantsHelp ? ['Based on your answers, we\'ll check in to see how we can help you. Please look out for an email from [[email]].']
      : wantsResources ? ['We will resend the resources to you. Please look out for an email from [[email]].'] : [],
  ])
}

const results: Record<string, typeof socialNeeds | undefined> = {
  diabetes, 'sleep-apnea': apnea, 'depression-screening-quiz': depression, 'social-determinant-survey': socialNeeds,
  'health-environment-follow-up-survey': followUp, 'covid19-symptom-checker-survey': (_, answers) => covidResult(answers),
}
export const resultOf = (quiz: string, questions: Asked[], answers: Answers, hasEmployerProgram?: boolean) =>
  results[quiz]?.(questions, answers, hasEmployerProgram) ?? paragraphs(['Thank you for completing this survey.'])
