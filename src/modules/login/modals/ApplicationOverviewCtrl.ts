/*
 * Supplies the texts and pictures of the introduction to the app as four slides. Each call builds
 * the list anew from the image constants, the translations and the company's name, and returns it
 * for the view to show. There is no state and no handling of steps here; moving between slides is
 * left to the view.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'

/**
 * `texts` are the paragraphs in their order. `list` holds bullet points and is absent from slides
 * without any, so a view must allow for undefined.
 */
export interface OverviewSlide { image: string, heading: string, texts: string[], list?: string[] }

export function ApplicationOverviewCtrl() {
  const { images } = OV_CONSTANTS
  // Read once per call and filled into the texts, so a later change of the name does not reach
  // slides that are already built.
  const { parentCompanyName } = Orvia.rootScope
  const slides: OverviewSlide[] = [
    {
      image: images.oneStopShop,
      heading: translate('Welcome to your one-stop shop for healthcare!'),
      texts: [translate('[[parentCompanyName]] is a personalized and convenient way to manage your family’s health.', { parentCompanyName })],
      list: [
        translate('Access your health information in one easy place'),
        translate('Receive insights and reminders to stay on track'),
        translate('Discover savings and resources that simplify healthcare'),
      ],
    },
    {
      image: images.personalizedHealthcare,
      heading: translate('Everyone’s health is unique, and your app knows it.'),
      texts: [
        translate('Create a 360-degree view of your health by connecting your medical records and taking fun surveys about your goals and preferences.'),
        translate('This unlocks personalized health insights, tailored recommendations, and just-in-time guidance.'),
      ],
    },
    {
      image: images.healthTakesVillage,
      heading: translate('Good health takes a village.'),
      texts: [
        translate('With your [[parentCompanyName]] Kinfold, you can securely share health information with family, friends, and care providers. It’s an easy way to keep everyone in the loop, and you’re always in control of what and how much you share.', { parentCompanyName }),
        translate('After all, your health is personal, but you’re not in it alone.'),
      ],
    },
    {
      image: images.saveMoneyHassle,
      heading: translate('We’re here to save you time, money, and hassle.'),
      texts: [
        translate('Think of us as your healthcare advocate. We’re here to offer you personalized guidance. Help you save money. Point you towards the right kind of care. And more.'),
        translate('Our goal is to make healthcare simpler and more convenient for you and your family. Let’s get started together!'),
      ],
    },
  ]
  // The slides are plain data, not reactive: after a change of language, this function has to be
  // called again to get translated texts.
  return { slides }
}
/**
 * Shares its name with the function, so an import gives both the function and the type of what it
 * returns.
 */
export type ApplicationOverviewCtrl = ReturnType<typeof ApplicationOverviewCtrl>
