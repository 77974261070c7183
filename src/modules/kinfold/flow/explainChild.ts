/*
 * Shows parents a dialog about accounts of children, with a text for each of three age groups, and
 * turns their answer into a boolean. `TEXTS` and `KEYS` are both indexed by the age group; `tell`
 * fills in ages and tags just before the dialog opens. If there is no dialog, the page that was
 * open at the start decides the result.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { latestTarget } from '@/core/guard/wantedPage'
import { Orvia } from '@/core/orvia'
import { markup, translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'

const { ADULT_AGE, templateUrls, USER_INTERACTIONS } = OV_CONSTANTS
const { ADDING_ADULT_EXPLAINER_MODAL, ADDING_MINOR_EXPLAINER_MODAL, BETWEEN_MINORITY_ADULT_EXPLAINER_MODAL } = USER_INTERACTIONS
const EVENT = 'Onboarding - Grow Your Kinfold - Managing a Child’s Account - '

/**
 * The first part is translated with the values and tags, the second as plain text without values.
 * Placeholders therefore belong in the first part.
 */
type Text = [text: string, rest?: string]
/**
 * Starts with a comma because it continues the bold opening of a sentence.
 */
const OWNERSHIP = ', you have the option of giving your child ownership of their account. You will do this by signing an attestation form.'
const SIGNED = 'Once you sign the form, your child will receive an email with instructions for setting up their account. At that time, they will need to set permissions and choose which data (if any) they allow you to see or edit.'
/**
 * Each entry becomes one item of the dialog's body. The last one of `minor` and of `between` leads
 * into the bullet points, so it must stay last.
 */
const TEXTS = {
  minor: [
    ['If your child is [[bTag]]under [[ageOfConsent]] years old[[bTagEnd]], you will be the owner of their account. This means you can view and edit all of the information in their account.'],
    ['[[bTag]]Once your child turns [[ageOfConsent]][[bTagEnd]]', OWNERSHIP], [SIGNED],
    ['Note that if an email address is not provided for the child, the account will be locked so you cannot see it. It will be unlocked once: '],
  ],
  between: [
    ['Since your child is [[bTag]] [[ageOfConsent]] or older[[bTagEnd]]', OWNERSHIP], [SIGNED],
    ['Note that if an email address is not provided for the child, the account will be locked so you cannot see it. It will be unlocked once:'],
  ],
  adult: [
    ['Since your child is [[bTag]][[adultAge]] or older[[bTagEnd]]', ', they must accept ownership of their own account.'],
    ['Once they do so, it will be up to them to set up permissions and choose which data (if any) they allow you to see or edit.'],
  ],
} satisfies Record<string, Text[]>
/**
 * Needs the same names as `TEXTS`, as one `age` picks from both.
 */
const KEYS = {
  minor: ADDING_MINOR_EXPLAINER_MODAL, between: BETWEEN_MINORITY_ADULT_EXPLAINER_MODAL, adult: ADDING_ADULT_EXPLAINER_MODAL,
}

/** Explains to parents, once, what an account of their child means. Returns whether they go on. */
export async function explainChild(age: keyof typeof TEXTS, ageOfConsent: number): Promise<boolean> {
  // Tags are passed in as values made by `markup`, so the texts to translate hold placeholders
  // instead of tags.
  const values = {
    ageOfConsent, adultAge: ADULT_AGE, bTag: markup`<b>`, bTagEnd: markup`</b>`, pTag: markup`<br><br>`, pTagEnd: '',
  }
  // With an `ageOfConsent` of 13, the first `between` text begins in English with "Since your
  // child is 13 or older", partly in bold, and `OWNERSHIP` follows.
  const tell = ([text, rest]: Text) => markup`${translateMarkup(text, values)}${rest ? translate(rest) : ''}`
  // Below adulthood there is a choice between handing over and attesting, which the bullet points
  // and the paragraph below explain. The adult text has neither.
  const isYoung = age !== 'adult'
  // Must be read before the `await`: by comparing it afterwards, the last line notices that the
  // member has moved on meanwhile.
  const page = latestTarget
  // Waits for the dialog to open, not for the answer. That comes from `modal.result`, where a
  // rejection counts as not going on.
  const modal = await Orvia.services.userInteractionService.openExplainerModal(KEYS[age], {
    templateUrl: templateUrls.simpleAnimateBottomTextModal,
    resolve: {
      titleText: translate('Managing a Child’s Account'), okButtonText: translate('Next'),
      okEvent: `${EVENT}Clicked Next`, crossEvent: `${EVENT}Clicked x`,
      bodyTextList: TEXTS[age].map((text) => tell(text as Text)),
      bulletPoints: isYoung ? [
        tell(['An email is provided and the child makes the decision about account ownership [[pTag]]- OR -[[pTagEnd]]']),
        tell(['The parent attests they have right to continue managing the child’s account']),
      ] : [],
      bodyTextListBelow: isYoung ? [
        tell(['[[bTag]]Once your child turns [[adultAge]][[bTagEnd]], you’ll need to provide an email (if you haven’t done so already). You’ll only have access to the child’s account if they accept ownership and set permissions for you to view it.']),
      ] : [],
    },
  })
  // No dialog opens if the member has read the text before (true) or has left the page (false).
  return modal ? modal.result.then(() => true, () => false) : latestTarget === page
}
