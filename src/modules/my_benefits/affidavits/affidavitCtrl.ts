/*
 * Lets the member sign a statement whose title, activity and checks depend on the `type` in the
 * address. `submit` gathers the answers and the signature and, for types that verify the member,
 * first sends the employer's details and adds the id that comes back. After success it shows a
 * toast and replaces the page with the dashboard. An unknown type leads there right away.
 */
import type { MomentInput } from 'moment'
import { computed, reactive } from 'vue'
import { askToLeave } from '@/core/askToLeave'
import { OV_CONSTANTS } from '@/core/constants'
import { loading } from '@/core/loading/loading'
import { leadBack } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { toDay } from '@/core/texts/days'
import { translateMarkup } from '@/core/texts/markup'
import moment from '@/core/texts/moment'
import { translate } from '@/core/texts/texts'
import { useForm } from '@/shared/forms/useForm'
import { affidavitOf } from './affidavits'

/** The member's details as their employer knows them. */
export interface ClientMemberDetails { full_name: string, date_of_birth?: string, employee_id?: string, email?: string }

const { AFFIDAVIT_TYPE_CHOICES: { BIOMETRIC, NICOTINE }, ISO_DATE_FORMAT } = OV_CONSTANTS

/** The member confirms something, such as an eye exam, or joins a program. */
export function affidavitCtrl(services: Services, { params }: ScreenInputs) {
  const { commonUtils, doctorsService, profileService } = services
  const type = String(params.type)
  // May be undefined for an unknown type. Spreading it into `vm` then adds nothing, and the title
  // falls back to a general one.
  const affidavit = affidavitOf(type)
  const form = useForm()
  const failure = translateMarkup('An error occurred. Please contact us at [[email]].')

  const vm = reactive({
    ...affidavit,
    title: translate(affidavit?.title ?? 'Verification Affidavit'),
    activity: affidavit?.activity && translate(affidavit.activity),
    today: moment(),
    // Computed, as `hasWellnessProgram` may load after the page.
    visitDates: computed(() => ({ minDate: affidavitOf(type)?.firstVisit, maxDate: new Date() })),
    form, failure,
    signing: sending(() => failure, { form }),
    answers: {
      physician_name: '', phone: '', provider_address: '', date_of_visit: undefined as MomentInput, response: undefined as number | undefined,
    },
    member: affidavit?.verifiesMember ? loading(readMember) : undefined,
    signature: '',
    submit,
    goBack: () => leaving(() => leadBack('dashboard')),
  })
  // The signature is checked as well as the form, so that a drawn signature alone also makes the
  // page ask.
  const leaving = askToLeave(() => form.dirty || !!vm.signature)

  async function readMember() {
    const member = await profileService.getClientMemberDetails<ClientMemberDetails | null>()
    // Makes the load fail, so an unknown member shows as an error and not as empty details.
    if (!member) throw new TypeError('The employer doesn\'t know the member.')
    return member
  }
  /** Throws if the member's details are refused, so that nothing is signed for somebody unknown. */
  async function verifyMember() {
    const { data: member } = vm.member!
    const { id } = await profileService.submitClientMemberDetails({
      ...member, date_of_birth: toDay(member?.date_of_birth)?.format(ISO_DATE_FORMAT),
    })
    // These members aren't asked for a date, so today's is sent. `submit` spreads this result
    // last, so it wins over the date from the answers.
    return { user_verified_detail: id, date_of_visit: vm.today.format(ISO_DATE_FORMAT) }
  }

  function submit(): Promise<void> {
    // Keeps what follows the data URL's prefix: "data:image/png;base64,AAAA" gives "AAAA". Without
    // a signature it is undefined.
    const [, signature] = vm.signature.split('base64,')
    const { date_of_visit, ...answers } = vm.answers
    // Leaves out unanswered fields: with a physician's name and an empty phone, only the name is
    // sent. The date is handled apart, as it has to be formatted first.
    const filled = Object.fromEntries(Object.entries(answers).filter(([, answer]) => answer))
    const success = translate('Got it! Your form was submitted successfully.')
    // The member is verified inside the sending function, so a refusal there counts as a failed
    // signing and the affidavit isn't sent.
    return vm.signing.send(async () => doctorsService.submitPhysicianAffidavit({
      ...filled, affidavit_type: type, signature,
      ...type !== NICOTINE.TYPE && { date_of_visit: toDay(date_of_visit)?.format(ISO_DATE_FORMAT) },
      ...type === BIOMETRIC.TYPE && { biometric_required: true },
      ...vm.member && await verifyMember(),
    }), () => {
      commonUtils.showSuccessToast(success)
      leave()
    }, { success })
  }

  /** Replaces the page, so that "Back" doesn't open the signed form. */
  function leave() { void leadBack('dashboard', {}, { replace: true }) }
  // Comes after `vm` is built, and the controller still returns it, so the page has something to
  // render until it is replaced.
  if (!affidavit) leave()
  return vm
}
export type affidavitCtrl = ReturnType<typeof affidavitCtrl>
