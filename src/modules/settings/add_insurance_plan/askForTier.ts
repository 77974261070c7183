/*
 * Asks the member in a modal which tier a new plan gets beside the plans they already have. The
 * current plans and the tier chosen in the form pick one of three fixed questions, whose texts are
 * translated and filled with the old and the new plan. The clicked button then resolves the
 * promise with its tier id. `newEntry` and `changedPlan` take `undefined` as no answer and fall
 * back to the form's tier, so going back has to be handled before they are called.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import type { CurrentPlans, InsuranceData } from './insuranceForm'

const { images, INSURANCE_TIER: [PRIMARY, SECONDARY], NO_PLAN_NAME } = OV_CONSTANTS

/**
 * Without a `tier` the answer resolves to `undefined`, the same as closing the modal. The primary
 * tier's id can be 0, so compare a result with `undefined` instead of testing whether it is
 * truthy.
 */
type Answer = [text: string, event: string, tier?: number]
interface Question { heading: string, tier: string, newTier: string, conjunction: string, answers: [Answer, Answer] }
const BACK: Answer = ['Back', 'Selected Back']

/**
 * Both answers carry a tier here, and the chosen one takes precedence over the tier in the form.
 */
const aboutOnlyPlan: Question = {
  heading: 'Plan Already', tier: 'primary', newTier: 'a secondary', conjunction: 'or',
  answers: [
    ['Replace current active plan', 'Active Plan Already Listed - Selected Replace current active plan', PRIMARY!.id],
    ['Add as secondary insurance', 'Active Plan Already Listed - Selected Add as secondary insurance', SECONDARY!.id],
  ],
}
const aboutPrimary: Question = {
  heading: 'Primary Plan', tier: 'primary', newTier: 'your primary', conjunction: 'and',
  answers: [['Replace current primary plan', 'Active Primary Plan Listed - Selected Replace current primary plan', PRIMARY!.id], BACK],
}
const aboutSecondary: Question = {
  heading: 'Secondary Plan', tier: 'secondary', newTier: 'your secondary', conjunction: 'and',
  answers: [['Replace current secondary plan', 'Selected Replace current secondary plan', SECONDARY!.id], BACK],
}

/** Asks whether the new plan replaces the active one. Returns the new plan's tier, or `undefined` if the member goes back. */
export function askForTier({ primary, secondary }: CurrentPlans, data: InsuranceData, prefix: string): Promise<number | undefined> {
  // The form's tier counts only if there is a secondary plan to replace. With both plans listed
  // and no tier chosen, the question is about the primary one.
  const isSecondary = !!secondary && data.insuranceTier?.id === SECONDARY!.id
  const { answers, conjunction, heading, newTier, tier } = !secondary ? aboutOnlyPlan : isSecondary ? aboutSecondary : aboutPrimary
  const current = isSecondary ? secondary : primary
  // Gives `/Gold` for `Gold`, to follow directly after the insurer's name, and nothing for a
  // missing name or the placeholder `NO_PLAN_NAME`.
  const ofPlan = (name?: string | null) => name && name !== NO_PLAN_NAME ? `/${name}` : ''

  return new Promise((resolve) => {
    // The order of a question's answers matters: the first becomes the primary button, the second
    // the secondary one.
    Orvia.services.commonUtils.genericInfoModal({
      image: images.smallAlertIcon,
      heading: translate('Active [[heading]] Listed', { heading: translate(heading) }),
      paragraphs: [translate(
        'You already have [[currentProvider]][[currentPlanType]] listed as your active [[currentPlanTier]] insurance plan. Do you want to replace it [[conjunction]] add [[newProvider]][[newPlanType]] as [[suggestedPlanTier]] active insurance?',
        {
          currentProvider: current?.payor || current?.payor_name, currentPlanType: ofPlan(current?.plan_name), currentPlanTier: translate(tier),
          conjunction: translate(conjunction), suggestedPlanTier: translate(newTier),
          newProvider: data.payor?.name, newPlanType: ofPlan(translate(data.healthInsurancePlan?.name ?? '')),
        })],
      buttons: answers.map(([text, event, answer], place) => ({
        id: place ? 'alertSecondaryBtn' : 'alertPrimaryBtn', class: place ? 'orvia-btns__secondary' : 'orvia-btns__primary',
        text: translate(text), mixPanelEvent: prefix + event, onClick: () => resolve(answer),
      })),
      // A promise settles once, so this has no effect after a button has resolved it. `onClick`
      // must therefore run before this callback, or the answer would be lost.
      finallyCallback: () => resolve(undefined),
    })
  })
}
