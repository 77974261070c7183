/*
 * Answers the insurance requests of the local platform from sample data: claims with their totals,
 * and the wallet of ID cards. The claims half reads one list per member, from which the summary
 * derives its figures and the list handler its filtered pages. The wallet half works on one array
 * of cards per member, which its handlers read, extend, edit and shorten in place. Input that
 * can't be served is answered by throwing a Refusal with a status and an error body, before the
 * claims or cards are changed.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type {
  Claim, ClaimListPage, ClaimsAndFinancials, ClaimsBarGraphMonth, FinancialFigures,
} from '@/modules/claims_financials/claimsFinancialsService'
import type { IdCard, IdCardEntry, IdCardType } from '@/modules/settings/id_cards/IdCardsService'
import moment from 'moment-timezone'
import { CLAIM_TYPES, claimsOf, isConnected } from '../claimSamples'
import { dependentsOf } from '../dependents'
import type { SampleMember } from '../members'
import { Refusal, wordFor } from '../platform'
import type { Asked, Handlers, Platform } from '../platform'
import { cardFace, cardPhoto } from '../cards'
import { day, plan, planYear } from '../world'
import { documentAddress } from './files'
import { completeTodo } from './onboarding'
import { connect, currentPlansOf, mainPlanOf } from './payors'

const { ONBOARDING_TODOS: { DIGITAL_WALLET }, UPDATE_RESTRICTED_CARD: { RED_CARD } } = OV_CONSTANTS

// Claims

const typeFor = (asked: Pick<Asked, 'headers'>, type: string) => wordFor(asked, type, OV_CONSTANTS.es.CLAIM_TYPE)
/**
 * Both bounds are inclusive, and a missing or empty bound leaves that side open. A missing value
 * counts as 0, so it passes a range from '0' to '50' but not one from '10'. The bound '0' still
 * applies, because it arrives as text and a non-empty string is truthy.
 */
const within = (value: unknown, from?: string, to?: string) =>
  (!from || Number(value ?? 0) >= Number(from)) && (!to || Number(value ?? 0) <= Number(to))

// Totals

type Kind = 'individual' | 'family' | 'two_person'
/**
 * Builds the keys from the kind, the network and the measure. With 'individual', 1120, 1500,
 * 1865.4 and 5000 it gives individual_in_deductible '1120' and individual_in_out_of_pocket
 * '1865.4'. Amounts leave as text.
 */
const figures = (kind: Kind, deductible: number, max_deductible: number, out_of_pocket: number, max_out_of_pocket: number) => {
  const inNetwork = Object.entries({ deductible, max_deductible, out_of_pocket, max_out_of_pocket })
    .map(([measure, amount]) => [`${kind}_in_${measure}`, String(amount)])
  // Outside the network nothing is used yet and the limits double: a deductible limit of 1500
  // becomes '3000'. Two-person figures have no such keys at all.
  const outside = kind === 'two_person' ? [] : [
    [`${kind}_out_deductible`, '0'], [`${kind}_out_max_deductible`, String(max_deductible * 2)],
    [`${kind}_out_out_of_pocket`, '0'], [`${kind}_out_max_out_of_pocket`, String(max_out_of_pocket * 2)],
  ]
  // The cast is needed because keys put together at run time are plain strings to the type
  // checker.
  return Object.fromEntries([...inNetwork, ...outside]) as FinancialFigures
}

/** Payments by month, oldest first. */
function historyOf(asked: Pick<Asked, 'headers'>, claims: Claim[]): ClaimsBarGraphMonth[] {
  // A Map keeps keys in the order they were first set, and setting a key again doesn't move it.
  // The order of the months in the result rests on this.
  const months = new Map<string, ClaimsBarGraphMonth>()
  // Claims must come in newest first for the result to run oldest first. The copy matters, because
  // reverse works in place and would turn the caller's array around.
  for (const { date, insurance_paid_amount, you_paid } of [...claims].reverse()) {
    // The month alone is the key, without the year, so claims from the same month of two years
    // would be added together. The summary therefore passes claims from the start of the plan year
    // on. The word is translated first and shortened to three letters afterwards.
    const month_name = wordFor(asked, moment(date).format('MMMM')).slice(0, 3)
    const before = months.get(month_name)
    months.set(month_name, {
      month_name, member_paid: Number(before?.member_paid ?? 0) + Number(you_paid),
      insurance_paid: Number(before?.insurance_paid ?? 0) + Number(insurance_paid_amount),
    })
  }
  return [...months.values()]
}
/**
 * Adds as numbers and returns text with two decimals: 20 and 5.5 give '25.50', and an empty list
 * gives '0.00'.
 */
const total = (claims: Claim[], field: 'you_paid' | 'insurance_paid_amount') =>
  claims.reduce((sum, claim) => sum + Number(claim[field]), 0).toFixed(2)

/**
 * Works in two stages: first the facts about the plan and its connection, which each member gets,
 * then the figures, which are added when there is something to show. Also serves directly as the
 * GET handler of `claims`.
 */
export function summaryOf({ headers, member, platform }: Pick<Asked, 'headers' | 'member' | 'platform'>): ClaimsAndFinancials {
  const claims = claimsOf(platform, member)
  const main = mainPlanOf(platform, member)
  // Has to hold without a main plan too, hence the optional chaining: the flags then turn out
  // false, except that no_member_insurance_id and is_valid are true. Credentials count as valid
  // unless they are explicitly marked false.
  const known: ClaimsAndFinancials = {
    member_plan_info: main && [{ id: main.member_plan_id, effective_date: main.effective_date!, end_date: main.end_date ?? undefined }],
    has_manually_added_plans: !!main && !main.isCollected, payor_scraper_integrated: !!main?.isCollected,
    no_member_insurance_id: !main?.isCollected || main.member_insurance_id === '', login_credentials_added: !!main?.hasLogin,
    is_valid: main?.is_credentials_valid !== false, historic_claims_exists: claims.length > 0 || member.insurance === 'without ID',
  }
  // Without claims there are no figures, except for the client's plan: its limits are known at once.
  if (!main?.total_claims && main?.member_plan_id !== plan.id) return known
  // Sets the used amounts to 0 while there are no claims, but leaves the limits alone. A client
  // plan without claims thus shows 0 of 1500 rather than 1120 of 1500.
  const reached = (amount: number) => claims.length ? amount : 0
  const { start } = planYear()
  // Dates are compared as text, which gives the right order as long as both sides are written year
  // first with padded months and days.
  const thisYear = claims.filter(({ date }) => date! >= start)
  const mine = thisYear.filter(({ is_self_claim }) => is_self_claim)
  // A second window beside the plan year: the claim counts look back 365 days, while the paid sums
  // and the histories begin with the plan year. The two needn't cover the same claims.
  const lastMonths = claims.filter(({ date }) => date! >= day(-365))
  // The individual amounts 1120, 1865.4 and 5000 occur twice, in individual_financials and in the
  // progress fields at the end. Change them together, or the two displays disagree.
  return {
    ...known, individual_financials: figures('individual', reached(1120), 1500, reached(1865.4), 5000),
    family_financials: figures('family', reached(1480), 3000, reached(2410.75), 10000),
    two_person_financials: member.insurance === 'two plans' ? figures('two_person', 900, 2400, 1310, 8000) : {},
    plan_tiers_financials: { 'Tier 2': figures('individual', reached(200), 2500, reached(340), 7000) },
    other_tiers_financials: { 'Tier 2': figures('family', reached(200), 5000, reached(340), 14000) },
    as_of_date: day(-1), no_of_past_months: 12, total_claims_in_past_months: lastMonths.length,
    total_individual_claims_in_past_months: lastMonths.filter(({ is_self_claim }) => is_self_claim).length,
    paid_by_self: total(thisYear, 'you_paid'), paid_by_insurance: total(thisYear, 'insurance_paid_amount'),
    individual_paid_by_self: total(mine, 'you_paid'), individual_paid_by_insurance: total(mine, 'insurance_paid_amount'),
    payment_history: historyOf({ headers }, thisYear), individual_payment_history: historyOf({ headers }, mine),
    individual_deductible_progress: String(reached(1120)), individual_out_of_pocket_progress: reached(1865.4).toFixed(2),
    individual_max_out_of_pocket: '5000',
  }
}

const PAGE_SIZE = 25
const SHARE = { id: 1, password: 'Str0ng!pass' }

/**
 * The ids in claim_choices are positions in CLAIM_TYPES plus one, and claims_list computes the
 * same number again to filter by type. Reordering CLAIM_TYPES changes the ids in both places.
 */
export const claims: Handlers = {
  claims: { GET: summaryOf },
  plan_benefits: { GET: () => ({}) },
  claim_choices: { GET: (asked) => CLAIM_TYPES.map((type, index) => ({ id: index + 1, display_text: typeFor(asked, type) })) },
  related_family_member_choices: { GET: ({ member }) => dependentsOf(member, ['Spouse']).map(({ full_name }) => full_name) },
  downward_family_member_choices: {
    GET: ({ member }) => dependentsOf(member, ['Children']).map(({ full_name, id }) => ({ id, display_text: full_name })),
  },
  claims_list: {
    // Filters first, then cuts out the page, then translates. Translating earlier would break the
    // type filter, which looks up the untranslated type. The translated type goes on a copy, so
    // the member's claims keep their own.
    GET: ({ every, headers, member, platform, query }): ClaimListPage => {
      const [ids, types, people, names] = ['claim_ids', 'claim_type', 'family_member_id', 'patient_name'].map(every)
      const page = Number(query.page ?? 1)
      const children = dependentsOf(member, ['Children'])
      // A claim is tied to a child by full name. Whoever isn't found among the children gets id 1.
      const patientId = ({ name }: Claim) => children.find(({ full_name }) => full_name === name)?.id ?? 1
      // An empty filter lets everything through. People and names form one filter: a claim with a
      // patient_name is judged by the names alone, another one by its patient id. Asking for
      // person 1 without names therefore drops the claims that carry a patient_name.
      const found = claimsOf(platform, member).filter((claim) => (
        (!ids!.length || ids!.includes(String(claim.id)))
        && within(claim.id, query.from_id, query.to_id)
        && (!types!.length || types!.includes(String(CLAIM_TYPES.indexOf(claim.claim_type) + 1)))
        && (!(people!.length + names!.length)
          || (claim.patient_name ? names!.includes(claim.patient_name) : people!.includes(String(patientId(claim)))))
        && (!query.from_date || claim.date! >= query.from_date.slice(0, 10))
        && (!query.to_date || claim.date! <= query.to_date.slice(0, 10))
        && within(claim.billed_amount, query.min_amount, query.max_amount)
        && within(claim.you_paid, query.min_you_paid, query.max_you_paid)
        && within(claim.insurance_paid_amount, query.min_insurance_paid, query.max_insurance_paid)))
      // With 60 claims found, page 1 gives 25 and next 2, while page 3 gives the last 10 and next
      // null. Exactly 50 claims end at page 2.
      return {
        results: found.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE)
          .map((claim) => ({ ...claim, claim_type: typeFor({ headers }, claim.claim_type) })),
        next: found.length > page * PAGE_SIZE ? page + 1 : null,
      }
    },
  },
  toggle_sharing_with_company: {
    POST: ({ ids: [id], member, platform }) => {
      const claim = claimsOf(platform, member).find((one) => one.id === Number(id))
      if (!claim) throw new Refusal(404, { detail: 'Not found.' })
      // Flips the flag on the claim object itself, so the request carries no wanted state.
      claim.sharing_with_company = !claim.sharing_with_company
    },
  },
  eob_doc_share: {
    POST: ({ body }) => {
      // A missing email becomes the text 'undefined', which has no @ and is refused as well.
      if (!String(body.email).includes('@')) throw new Refusal(400, { data: { email: ['Enter a valid email address.'] } })
    },
    GET: ({ ids: [id] }) => {
      if (Number(id) !== SHARE.id) throw new Refusal(400, { data: { non_field_errors: ['This link is no longer valid.'] } })
      return { first_name: 'Ada', last_name: 'Fenwick' }
    },
  },
  eob_doc_share_access: {
    POST: ({ body }) => {
      if (body.eob_doc_share_password !== SHARE.password) {
        throw new Refusal(400, { data: { eob_doc_share_password: ['The password is not right.'] } })
      }
      return { document: documentAddress('Explanation-of-Benefits-900') }
    },
  },
  oauth_callback: {
    POST: (asked) => {
      const { body, platform } = asked
      // The set is created on first use and belongs to the platform, not to a member: a code used
      // by one member is used up for all.
      const used = (platform.kept.insurerCodes ??= new Set()) as Set<unknown>
      if (used.has(body.code)) throw new Refusal(400, { data: { error: 'invalid_grant' } })
      // Marked before connecting, so a code is spent even if connecting throws.
      used.add(body.code)
      // The first check keeps a plan without a slug from matching a request without one, since
      // undefined equals undefined.
      connect(asked, ({ payor_slug }) => !!payor_slug && payor_slug === body.payor_slug)
    },
  },
}

// The wallet

const TYPES: IdCardType[] = ['Medical Insurance', 'Dental Insurance', 'State ID', 'Other'].map((label) => ({ label, value: label }))

/**
 * The function passed in supplies the starting cards. Handlers push to, splice and assign into
 * what this returns, so callers must work on that array and not on a copy if a change is to last.
 */
export const cardsOf = (platform: Platform, member: SampleMember) => platform.own(member, 'cards', (): IdCard[] => {
  // A new member gets past this check without a connection, and later receives the plan card
  // alone.
  if (!isConnected(member) && member.insurance !== 'new') return []
  const holder = `${member.first_name} ${member.last_name}`
  const card = (id: number, card_type: string, name: string, special: Partial<IdCard>): IdCard => ({
    id, card_type, card_type_display_value: card_type, name, display_text: name, back_image: null,
    svg_card: false, source: 'member', ...special,
  })
  // Cards of the client's own plans have both sides drawn, in contrast to the photographed ones.
  // These fields override the defaults in `card`.
  const drawn = (kind: string) => ({
    svg_card: true, source: 'client',
    front_image: cardFace('plan', {
      title: 'Orvia', kind, lines: [['Member', holder], ['Member ID', plan.member_number]],
      facts: [['Group', '20417'], ['Rx BIN', '019884'], ['Office visit', '$25']],
    }),
    back_image: cardFace('plan', {
      title: 'Orvia Health Plans', lines: [['Member services', '(800) 555-0134'], ['Nurse line, day and night', '(800) 555-0171']],
      facts: [['Payer ID', 'OC204']],
    }),
  })
  // The name has to be exactly the plan's name, because `shown` finds out by name whether the plan
  // is current.
  const ofPlan = card(1, TYPES[0]!.value, plan.plan_name, drawn('Choice PPO'))
  // Ids 1 to 6 are fixed here, while cards added later take theirs from the platform. The last
  // card has no picture at all, so the case without a front image occurs too.
  return member.insurance === 'new' ? [ofPlan] : [
    ofPlan,
    card(2, TYPES[1]!.value, 'Plumley Dental Plus', {
      front_image: cardPhoto('dental', { title: 'Plumley Dental', kind: 'Plus', lines: [['Subscriber', holder], ['Subscriber ID', 'LD 80 337 126']] }),
    }),
    card(3, TYPES[2]!.value, 'Driver license', {
      front_image: cardPhoto('state', { title: 'ALABAMA', kind: 'Driver License', lines: [['No.', '7 264 051'], ['Name', holder]], facts: [['Class', 'D']] }),
      back_image: cardPhoto('state', { title: 'ALABAMA', lines: [['Restrictions', 'None'], ['Organ donor', 'Yes']] }),
    }),
    card(4, TYPES[0]!.value, 'Orvia Basic HMO', drawn('Basic HMO')),
    card(5, TYPES[3]!.value, 'Sharing card', {
      front_image: cardPhoto('dental', { title: 'Sharing card', lines: [['Member', holder]] }), source: RED_CARD,
    }),
    card(6, TYPES[3]!.value, 'Library card', { front_image: null }),
  ]
})

function cardOf(platform: Platform, member: SampleMember, id: unknown) {
  const card = cardsOf(platform, member).find((one) => one.id === Number(id))
  if (!card) throw new Refusal(404, { detail: 'Not found.' })
  return card
}
/** Adds `plan_active`: the app shows the drawn card of a plan only while the plan is current. */
const shown = (card: IdCard, { member, platform }: Asked): IdCard =>
  ({ ...card, plan_active: currentPlansOf(platform, member).some(({ plan_name }) => plan_name === card.name) })
/** Photos arrive as bare Base64, and are kept as data URLs. */
const stored = ({ back_image, front_image, ...entry }: Partial<IdCardEntry>): Partial<IdCard> => ({
  ...entry, ...entry.name && { display_text: entry.name }, ...entry.card_type && { card_type_display_value: entry.card_type },
  ...front_image && { front_image: `data:image/jpeg;base64,${front_image}` },
  ...back_image && { back_image: `data:image/jpeg;base64,${back_image}` },
})

/**
 * Edits the kept card in place. An absent or empty image is left out by `stored`, so the picture
 * that the card already has stays.
 */
export const changeCard = (card: IdCard, changes: Partial<IdCardEntry>) => Object.assign(card, stored(changes))
/**
 * Adding a card also ticks off the wallet to-do, so code that adds a card elsewhere should come
 * through here rather than push to the list itself.
 */
export function keepCard(platform: Platform, member: SampleMember, entry: Partial<IdCardEntry>) {
  const card: IdCard = { id: platform.newId(), source: 'member', ...stored(entry) }
  cardsOf(platform, member).push(card)
  completeTodo({ member, platform }, DIGITAL_WALLET.id)
  return card
}

export const wallet: Handlers = {
  card_types: { GET: () => TYPES },
  id_cards: {
    GET: (asked) => {
      const { ids: [id], member, platform } = asked
      return id ? shown(cardOf(platform, member, id), asked) : cardsOf(platform, member).map((card) => shown(card, asked))
    },
    POST: ({ body, member, platform }) => {
      // The type 'Other' stands for a failed upload: it is refused before a card is kept, whatever
      // the photo.
      if (body.card_type === TYPES[3]!.value) throw new Refusal(400, { data: { front_image: ['The photo is too dark to be read.'] } })
      return keepCard(platform, member, body)
    },
    PATCH: ({ body, ids: [id], member, platform }) => {
      const card = changeCard(cardOf(platform, member, id), body)
      completeTodo({ member, platform }, DIGITAL_WALLET.id)
      return card
    },
    DELETE: ({ ids: [id], member, platform }) => {
      const cards = cardsOf(platform, member)
      // An unknown id makes cardOf throw before splice runs. Otherwise indexOf would give -1, and
      // splice would remove the last card.
      cards.splice(cards.indexOf(cardOf(platform, member, id)), 1)
    },
  },
  share_id_card: {
    POST: ({ body, member, platform }) => {
      // Called just for its refusal: an unknown card gives 404 before the email is looked at.
      cardOf(platform, member, body.card_id)
      if (!String(body.email).includes('@')) throw new Refusal(400, { data: { email: ['Enter a valid email address.'] } })
    },
  },
}
