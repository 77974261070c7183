/*
 * Builds the insurance claims that a sample member sees, from a short list of templates repeated
 * in turn. claimsOf decides how many claims there are, picks a template by index and puts in a
 * relative's name where one is called for; claimOf then dates the claim, splits the costs and adds
 * up the totals. The index settles template, id and date together, so a change in the list of
 * templates moves what each id shows. The result is held for each member through platform.own.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { Claim, ClaimItem } from '@/modules/claims_financials/claimsFinancialsService'
import { documentAddress } from './areas/files'
import { dependentsOf } from './dependents'
import type { SampleMember } from './members'
import type { Platform } from './platform'
import { day, pharmacies, physicians, practices, shownName } from './world'

const { Dental, Lab, Medical, Other, Prescription, Vision } = OV_CONSTANTS.en.CLAIM_TYPE
export const CLAIM_TYPES = [Medical, Lab, Prescription, Dental, Vision, Other]

/**
 * Whatever a template sets of a claim's own fields wins over the computed value, because claimOf
 * spreads it last.
 */
interface Sample extends Partial<Claim> {
  claim_type: string
  /**
   * The plan's share isn't given here; it is what remains of the billed amount after the member's
   * part.
   */
  services: [name: string, billed: number, you: number, deductible?: number][]
  /** First and last day of care, in days before the claim's date. */
  given?: [first: number, last: number]
  /** A claim for the member's first child or spouse. */
  of?: 'Children' | 'Spouse'
}
/** Claims paid on the spot: nothing is owed. */
const paid = { you_may_owe: null }
const by = (physician: typeof physicians.ortiz) => ({ user: { full_name: shownName(physician) } })

/** A member's claims repeat these in turn. */
const SAMPLES: Sample[] = [
  { claim_type: Medical, physician: by(physicians.ortiz), services: [['Office visit', 138, 25]] },
  { ...paid, claim_type: Prescription, pharmacy_name: pharmacies[0]!.name, services: [['Metformin 500 mg, 90 tablets', 31, 8]] },
  {
    claim_type: Medical, practice_name: practices.heartCenter.name, given: [2, 1],
    services: [['Specialist visit', 310, 50], ['Echocardiogram with contrast', 4980, 562.4, 380], ['Electrocardiogram', 196, 0]],
  },
  { claim_type: Lab, practice_name: practices.laboratory.name, services: [['Lipid panel', 52, 0], ['Hemoglobin A1c', 36, 0]] },
  { ...paid, claim_type: Prescription, pharmacy_name: pharmacies[0]!.name, services: [['Lisinopril 10 mg, 30 tablets', 44, 12.4]] },
  { ...paid, claim_type: Dental, practice_name: practices.dental.name, services: [['Cleaning and examination', 200, 40]] },
  {
    claim_type: Medical, physician: { non_user: { physician_name: 'Dr. Howard Pell' } }, of: 'Children',
    services: [['Well-child visit', 165, 0]],
  },
  { ...paid, claim_type: Vision, practice_name: practices.eyeClinic.name, services: [['Eye examination', 110, 15]] },
  { claim_type: Medical, physician: by(physicians.falk), services: [['Skin examination', 185, 50, 50]] },
  { claim_type: Medical, practice_name: practices.imaging.name, of: 'Spouse', services: [['X-ray of the wrist', 240, 48]] },
  // A bill that was taken back.
  { ...paid, claim_type: Other, practice_name: practices.urgentCare.name, services: [['Adjustment of an earlier bill', -75, -20]] },
]

/**
 * Rounded to cents, since sums of fractions drift in binary. For the heart center the member's
 * parts are 50 + 562.4 + 0 = 612.4, and the plan's are 260 + 4417.6 + 196 = 4873.6.
 */
const sum = (items: ClaimItem[], field: 'billed_amount' | 'you_paid' | 'we_paid' | 'deductible_applied') =>
  Math.round(items.reduce((total, item) => total + Number(item[field]), 0) * 100) / 100

const COUNT = 60
const DAYS_APART = 6
/**
 * Care days count back from the claim's date. The third claim has index 2 and is 13 days old; with
 * given as [2, 1] its care ran from 15 to 14 days ago.
 */
const claimOf = ({ given = [0, 0], services, ...sample }: Sample, index: number, { first_name, last_name }: SampleMember): Claim => {
  const items = services.map(([service_description, billed_amount, you_paid, deductible_applied = 0]) => ({
    service_description, billed_amount, you_paid, we_paid: billed_amount - you_paid, deductible_applied,
  }))
  // Index 0 is one day old and index 58 is 349, still within a year. Index 59 is put three years
  // back, so that a filter on the past year has something to leave out.
  const age = index === COUNT - 1 ? 3 * 365 : 1 + index * DAYS_APART
  const date = day(-age)
  const you_paid = sum(items, 'you_paid')
  // Ids fall from 900 as claims get older by index. The self test asks the template for a name,
  // not the claim, whose name is filled in either way.
  return {
    id: 900 - index, name: `${first_name} ${last_name}`, date, from_date: day(-age - given[0]), end_date: day(-age - given[1]), items,
    you_paid, you_may_owe: you_paid, billed_amount: sum(items, 'billed_amount'), insurance_paid_amount: sum(items, 'we_paid'),
    deductible_applied: sum(items, 'deductible_applied'), is_self_claim: !sample.name && !sample.patient_name,
    sharing_with_company: false, eob_doc: index % 3 === 1 ? null : documentAddress(`Explanation-of-Benefits-${900 - index}`),
    ...sample,
  }
}

/** Only connected plans have claims. */
export const isConnected = ({ insurance }: SampleMember) => !insurance || insurance === 'two plans'
export const claimsOf = (platform: Platform, member: SampleMember) => platform.own(member, 'claims', () => {
  // No claims without a connected plan, 300 for the member with hundreds, otherwise 60.
  const length = !isConnected(member) ? 0 : member.hasHundreds ? 5 * COUNT : COUNT
  const family = dependentsOf(member)
  return Array.from({ length }, (_, index) => {
    // The relative is taken out here because the rest of the template ends up in the claim.
    const { of, ...sample } = SAMPLES[index % SAMPLES.length]!
    // Eleven templates over 60 indices bring the child's up at 6, 17, 28, 39 and 50, so five
    // times; the spouse's comes five times, too. A member without such a relative gets an empty
    // list there, which flat removes, while its id and date stay unused.
    if (!of) return claimOf(sample, index, member)
    const relative = family.find(({ relation_category }) => relation_category === of)
    // Claims name a child in `name`, a spouse in `patient_name`.
    return relative ? claimOf({ ...sample, [of === 'Children' ? 'name' : 'patient_name']: relative.full_name }, index, member) : []
  }).flat()
})
