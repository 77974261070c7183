import { OV_CONSTANTS } from '@/core/constants'
import { markup, Markup, translateMarkup } from '@/core/texts/markup'
import type { Answers } from './quiz'

const { COVID_RESOURCE_CENTER, DISINFECTING, STATE_GUIDE, WHEN_SICK } = OV_CONSTANTS.HEALTH_ADVICE_LINKS
const HELP = markup`<a href="" data-action="goToMedicalHelp">`
const linkTo = (address: string) => markup`<a href="${address}">`

interface Advice { heading: string, steps: (string | [text: string, link: Markup])[] }
const advice = {
  monitor: {
    heading: 'Monitor your symptoms',
    steps: [
      'Sorry to hear you are not feeling well',
      'Monitor for worsening symptoms daily',
      ['If your symptoms get worse, contact your healthcare provider right away or connect to telemedicine/virtual care to access care from home. You can access telemedicine [[aTag]]here[[aTagEnd]] or go to the My Doctor section in your app and click on Talk To a Doctor Now.', HELP],
      'Stay home and self isolate to prevent the spread',
      'Cover your coughs and sneezes',
      'Wash your hands frequently',
      ['Set up a “sick room” with all of your essentials and try to use a designated bathroom. Avoid sharing any personal and household items. Wipe down frequently used surfaces, see CDC guidelines for disinfecting [[aTag]]here[[aTagEnd]]', linkTo(DISINFECTING)],
    ],
  },
  seekCare: {
    heading: 'Seek Care',
    steps: [
      'It looks like you have one or more symptoms that could be associated with COVID-19 virus.',
      ['We recommend that you call your healthcare provider right away or schedule a telemedicine visit [[aTag]]here[[aTagEnd]].', HELP],
      'Your healthcare provider will advise you on testing options.',
      'If you go to the emergency room, urgent care or medical office, be sure to call ahead and/or ask for a mask to prevent the spread.',
      ['Remember to start home isolation to protect others! Visit CDC- [[aTag]]Steps to take if your are sick[[aTagEnd]]', linkTo(WHEN_SICK)],
      'If you think you are having an emergency or trouble breathing, call 911 or go to the emergency room right away.',
    ],
  },
  selfCare: {
    heading: 'Practice Self Care',
    steps: [
      'Wash your hands frequently', 'Avoid touching your eyes, nose and mouth with your hands', 'Stay away from others who are sick',
      'Practice social distancing, stay home!',
    ],
  },
  watch: {
    heading: 'Monitor for symptoms',
    steps: [
      'Monitor your health over the next 14 days for symptoms such as cough, shortness of breath, fever or elevated temperature.',
      'If you think you may have been exposed to COVID-19, stay at home and away from others.',
      'Maintain Social Distancing',
      ['If you choose to seek care, telemedicine/virtual care is a great way to access care from home. We’ll take you there. [[aTag]]Connect to telemedicine now.[[aTagEnd]]', HELP],
    ],
  },
  emergency: {
    heading: 'Seek Emergency Care Now',
    steps: ['Call 911 or go to the nearest Emergency Department', 'Tell the dispatcher you are having trouble breathing'],
  },
  exposed: {
    heading: 'Seek Emergency Care Now!',
    steps: [
      'Call 911 or go to the nearest Emergency Department',
      'Tell the dispatcher you are having trouble breathing and that you may have been exposed to the Coronavirus',
    ],
  },
} satisfies Record<string, Advice>

const has = (answers: Answers, key: string, option: number) =>
  Array.isArray(answers[key]) && answers[key].map(String).includes(String(option))

export function covidAdviceFor(answers: Answers): keyof typeof advice {
  const isUnexposed = has(answers, '58f2aa8e-77ea-11ea-b804-485f9982f5ab', 134)
  const isWell = has(answers, '5f603606-7a43-11ea-8d46-485f9982f5ab', 138)
  const hasNoRisk = answers['70840134-77ea-11ea-b804-485f9982f5ab'] === 'none_of_the_above'
  const isMild = has(answers, 'b111f0a6-7a49-11ea-8d46-485f9982f5ab', 154)

  const breathing = answers['aa70c590-780c-11ea-b804-485f9982f5ab']
  if (breathing === 'trouble_in_breathing') return 'seekCare'
  if (breathing && breathing !== 'can_talk_but_feel_winded_activity') return isUnexposed ? 'emergency' : 'exposed'
  if (!breathing && isWell) return isUnexposed && hasNoRisk ? 'selfCare' : 'watch'
  return isMild ? 'monitor' : 'seekCare'
}

const html = (parts: Markup[]) => new Markup(parts.join(''))

export function covidResult(answers: Answers): Markup {
  const { heading, steps }: Advice = advice[covidAdviceFor(answers)]
  const items = steps.map((step) => {
    const [text, link] = Array.isArray(step) ? step : [step]
    return markup`<li>${translateMarkup(text, { ...link && { aTag: link } })}</li>`
  })
  const resources = [['Real Health Guide to State COVID-19 Resources', STATE_GUIDE], ['CDC COVID-19 Resource Center', COVID_RESOURCE_CENTER]] as const
  return markup`<h2>${translateMarkup(heading)}</h2><ol>${html(items)}</ol><p><b>${translateMarkup('Resources:')}</b></p><ul>${
    html(resources.map(([text, address]) => markup`<li>${linkTo(address)}${translateMarkup(text)}</a></li>`))}</ul>`
}
