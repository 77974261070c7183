/*
 * Asks for consent when sharing one section means sharing others too. The needed sections are
 * gathered first, then one dialog names them all, and a second dialog follows if the right to edit
 * doctors is among them. The grants are changed in place along the way, so a refusal at either
 * step has to undo what was already set. Callers learn whether the member agreed, refused or
 * closed the question.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import { enumerate } from '@/core/texts/enumerate'
import { translate } from '@/core/texts/texts'
import { termOfKinfold } from '@/shared/behaviours/addKinfoldTerm'
import { openInfoModal } from '@/shared/commonUtils/dialogs/general/genericInfoModal'
import type { KinfoldSectionChoice } from '@/shared/records/kinfoldMember'
import { EDIT } from './grants'
import type { Grants } from './grants'

/**
 * One entry of the list that a section keeps under a permission id: which other section it needs,
 * and how far.
 */
type Needed = NonNullable<KinfoldSectionChoice['dependency']>[string][number]
interface Question { heading: string, text: string, yes: string, no: string, events: [yes: string, no: string], hideClose?: boolean }

const EVENT = 'Onboarding - Grow Your Kinfold - '

/**
 * The reason that the No button passes to `dismiss`. Any other reason means that the question was
 * closed without an answer.
 */
const REFUSED = 'refused'

/** Returns whether the member agrees, or `undefined` if the question is closed. */
async function ask({ heading, text, yes, no, events, hideClose }: Question): Promise<boolean | undefined> {
  // The handlers refer to `modal` before it is assigned. That works because they run on a click,
  // after `openInfoModal` has returned.
  const modal: ModalInstance = openInfoModal({
    heading, paragraphs: [text], hideClose,
    buttons: [
      { id: 'confirm-action', text: yes, class: 'orvia-btns__primary', mixpanel: events[0], onClick: () => modal.close() },
      { id: 'cancel-action', text: no, class: 'orvia-btns__secondary', mixpanel: events[1], onClick: () => modal.dismiss(REFUSED) },
    ],
  })
  return modal.result.then(() => true, (reason) => reason === REFUSED ? false : undefined)
}

/** The right to edit doctors includes requests for medical records, so asks for consent. Returns whether to go on. */
export async function showExtraWarningModal(selected: Grants, sections: { id: number }[]): Promise<boolean | undefined> {
  // Looks only at the sections passed in, so an edit right for doctors that was given earlier
  // doesn't bring the question up again.
  const reachesFurther = sections.some(({ id }) => id === OV_CONSTANTS.SECTIONS_MAP.doctors && selected[id] === EDIT)
  if (!reachesFurther) return true
  const heading = 'Consent to Authorize Release of Medical Records'
  const event = `${EVENT}${heading} - `
  return ask({
    heading: translate(heading),
    text: translate(
      'Granting Edit permissions will allow your [[kinfoldTerm]] member to request and manage medical records. Do you want to proceed?',
      { kinfoldTerm: await termOfKinfold() }),
    yes: translate('Yes'), no: translate('No'), events: [`${event}Clicked Yes`, `${event}Clicked No`],
  })
}

/**
 * Asks whether to share the other sections that this one needs; `linked` sections take the same permission.
 * If the member declines, the section isn't shared. `isLeft`: the question was closed without an answer.
 */
export async function showPermissionDependencyModal(
  selected: Grants, section: KinfoldSectionChoice, linked: KinfoldSectionChoice[] = [],
): Promise<{ accepted: boolean, isLeft?: boolean }> {
  // Copied before the linked sections change, because a no to the second question restores from
  // it.
  const before = { ...selected }
  const grant = selected[section.id]
  // Needs depend on the permission: a grant of 2 reads `dependency[2]`. Without a grant there are
  // none, so switching a section off asks nothing.
  const needsOf = ({ dependency }: KinfoldSectionChoice) => (grant && dependency?.[grant]) || []
  // An undefined grant is passed on as well, so the linked sections are switched off together with
  // this one.
  for (const { id } of linked) selected[id] = grant

  const needed = new Map<number, Needed>()
  for (const one of [section, ...linked].flatMap(needsOf)) {
    // Several sections may need the same one. The highest permission counts.
    const given = Math.max(selected[one.id] ?? 0, needed.get(one.id)?.permission ?? 0)
    // With 1 already granted, a need for 1 is dropped and a need for 2 is kept. If two sections
    // need 1 and then 2, the second entry replaces the first.
    if (one.permission > given) needed.set(one.id, one)
  }
  if (!needed.size) return { accepted: true }

  const sections = [...needed.values()]
  const event = `${EVENT}Linked Access - `
  const agrees = await ask({
    heading: translate('Linked Access'), hideClose: true,
    text: translate(
      'If you give your [[kinfoldTerm]] members access to [[sectionPrimaryText]], they will automatically have access to [[sectionDependencyText]].', {
        kinfoldTerm: await termOfKinfold(), sectionPrimaryText: section.display_text,
        sectionDependencyText: enumerate(sections.map(({ display_text }) => display_text)),
      }),
    yes: translate('OK'), no: translate('Cancel'), events: [`${event}Clicked Okay`, `${event}Clicked Cancel`],
  })
  // Refusing and closing both end here. Linked sections without needs of their own keep the
  // permission they were just given.
  if (!agrees) {
    selected[section.id] = undefined
    for (const one of linked) if (needsOf(one).length) selected[one.id] = undefined
    return { accepted: false, isLeft: agrees === undefined }
  }

  // The maximum makes sure that agreeing can't lower a permission that is already there.
  for (const { id, permission } of sections) selected[id] = Math.max(selected[id] ?? 0, permission)
  const isWanted = await showExtraWarningModal(selected, sections)
  if (isWanted) return { accepted: true }
  // Puts the needed sections and the parts back to what they had, which may be nothing. The
  // section itself is switched off and not restored, just as after a no to the first question.
  for (const { id } of [...sections, ...section.sub_categories ?? []]) selected[id] = before[id]
  selected[section.id] = undefined
  return { accepted: false, isLeft: isWanted === undefined }
}
