/*
 * Holds a member's insurance plans and answers what the app asks about them: choosing an insurer,
 * adding or correcting a plan, archiving, and signing in at an insurer. The plans are one list per
 * member from `insurancesOf`, changed in place, and other areas read the same list through the
 * exported functions. A plan is current exactly when it has a tier, so changes of tier go through
 * `setTier`. The pages play the insurers' sign-in sites; the connection hub's page also records
 * which accounts are connected, for the token check to find.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { Claim } from '@/modules/claims_financials/claimsFinancialsService'
import type { MemberInsurance, PayorOAuthConnection } from '@/modules/settings/insurance/insurancePayorsService'
import type {
  ChoicePage, MemberPayor, MemberPayorEntry, PayorOption, PlanChoice, SavedMemberPayor,
} from '@/modules/settings/insurance/payorService'
import type { Choice } from '@/shared/records/choice'
import { claimsOf } from '../claimSamples'
import type { SampleMember } from '../members'
import { Refusal, Whole } from '../platform'
import { outsidePage } from '../outside_page'
import type { Asked, Handlers, Platform } from '../platform'
import { decrypted } from '../secrets'
import type { Pages } from '../server'
import { day, insurers, plan, planYear } from '../world'
import { documentAddress } from './files'

/**
 * Taken by position: the first status has to be the current one and the second the historic one.
 */
const { en: { CLAIM_TYPE }, INSURANCE_STATUS: [CURRENT, HISTORIC], INSURANCE_TIER: TIERS, NO_PLAN_NAME } = OV_CONSTANTS
/**
 * Also by position, so the first tier counts as primary and the second as secondary.
 */
const [PRIMARY, SECONDARY] = TIERS
const PAGE_SIZE = 10
/** Id of a plan that has ended, and so stays in the archive. */
const ENDED = 9

// Insurers and plans to choose from

const payors = (origin = ''): PayorOption[] => [
  { id: insurers.orvia.id, name: insurers.orvia.name, scraper_integrated: true },
  { id: insurers.corwen.id, name: insurers.corwen.name, scraper_integrated: true },
  { id: insurers.tarrow.id, name: insurers.tarrow.name },
  { id: insurers.quenby.id, name: insurers.quenby.name, payor_slug: OV_CONSTANTS.QUENBY_PAYOR_SLUG },
  {
    id: insurers.linden.id, name: insurers.linden.name, payor_slug: insurers.linden.slug,
    oauth_url: `${origin}/insurer-sign-in?${new URLSearchParams({ state: JSON.stringify({ payor_slug: insurers.linden.slug, nonce: 'n-204' }) })}`,
  },
  { id: insurers.southline.id, name: insurers.southline.name, connection_hub_id: 'southline', connection_hub_enabled: true },
  ...[
    'Ashgrove Mutual', 'Bellweather Health', 'Birchline Insurance', 'Coastal Care Plans', 'Copperfield Health',
    'Dunlin Health Plan', 'Eastmoor Insurance', 'Fernwood Benefits', 'Galloway Health', 'Harrow Community Plan', 'Juniper Health', 'Kestrel Insurance',
    'Larchmont Plans', 'Marlow Health Trust', 'Northfield Mutual', 'Oakhaven Health', 'Pinecrest Insurance', 'Quarry Hill Plans',
    'Rivermead Health', 'Saltmarsh Mutual', 'Thistledown Health', 'Upland Insurance', 'Vale Community Health', 'Westerly Plans',
  ].map((name, index) => ({ id: 80 + index, name })),
].map((payor) => ({ ...payor, display_text: payor.name }))

/**
 * Gives each insurer three plans, or those of one insurer if an ID is passed. Plan IDs are the
 * insurer's ID times ten plus the index: insurer 80 has 800, 801 and 802. More than ten kinds
 * would make the IDs of neighbors collide.
 */
const plansOf = (payorId?: string): PlanChoice[] => payors()
  .filter(({ id }) => !payorId || id === Number(payorId))
  .flatMap(({ id, name }) => ['Choice PPO', 'Basic HMO', 'Gold'].map((kind, index) =>
    ({ id: id * 10 + index, name: `${name} ${kind}` })))

/**
 * Filters by name, then cuts out one page, for both insurers and plans. `next` is the number of
 * the following page, or null at the end.
 */
function pageOf<Choice extends PlanChoice>(choices: Choice[], query: Record<string, string>): ChoicePage<Choice> {
  const { page = '1', search = '' } = query
  const found = choices.filter(({ name }) => name.toLowerCase().includes(search.toLowerCase()))
  const end = Number(page) * PAGE_SIZE
  // With 30 matches, page 2 has an `end` of 20 and returns entries 10 to 19, with `next` 3. Page 3
  // ends at 30, which is not less than the length, so `next` is null. A page past the end is
  // empty.
  return { results: found.slice(end - PAGE_SIZE, end), next: found.length > end ? Number(page) + 1 : null }
}

// The member's own

/** A plan with the details that the lists of plans lack. */
interface KeptPlan extends MemberInsurance {
  /**
   * Kept on the server's side: `listed` takes `details` off before a plan goes into an answer.
   */
  details: {
    /** Added by the member, who may correct its member ID. */
    isOwn?: boolean
    /** The member has typed the plan's name. */
    isTyped?: boolean
    /** The member has yet to say which plan it is, and whether it is current. */
    isAwaited?: boolean
    /** Connected at the insurer's own page. */
    isConnection?: boolean
    /**
     * An empty or missing username means that no login is stored, which `mainPlanOf` reports as
     * `hasLogin`.
     */
    username?: string
    /** The tier that the plan gets back when it leaves the archive. */
    formerTier?: number | null
  }
}

/** All plans of the member. Profile, benefits, wallet and claims read them from here. */
export const insurancesOf = (platform: Platform, member: SampleMember) => platform.own(member, 'insurances', (): KeptPlan[] => {
  // The empty array is kept like the others, so this member can still add plans.
  if (member.insurance === 'none') return []
  const { end, start } = planYear()
  // Claims are counted while the list is being built. The totals are stored on the plans and not
  // worked out again on later reads.
  const claims = claimsOf(platform, member)
  /** With two plans, dental claims belong to the dental plan. */
  const dental = member.insurance === 'two plans' ? claims.filter(({ claim_type }) => claim_type === CLAIM_TYPE.Dental) : []
  // Both ends are included, so claims on the first and last day of the period count.
  const countOf = (all: Claim[], from: string, to: string) => all.filter(({ date }) => date! >= from && date! <= to).length
  // Spread first in both helpers below, so a plan's own values win, as `archived: true` does for
  // the ended plan.
  const common = { group_number: '20417', archived: false, member_payor_archived: false, is_credentials_valid: true }
  // Sets both tier fields, without which `isCurrent` would treat the plan as historic.
  const current = (member_plan_id: number, member_payor_id: number, plan_name: string, tier: Choice, own: Claim[]): KeptPlan => ({
    ...common, member_plan_id, member_payor_id, payor: plan.payor.name, plan_name,
    plan_tier: tier.display_text, plan_tier_raw: tier.id, is_current_plan: true, effective_date: start, end_date: end,
    member_insurance_id: plan.member_number, total_claims: countOf(own, start, end), details: { username: member.email },
  })
  // Leaves out the tier fields, which is what makes the plan historic. Plan 7 gets insurer record
  // 37 and the member ID 'ID 74471', unless `special` says otherwise.
  const past = (member_plan_id: number, payor: string, special: Partial<KeptPlan>): KeptPlan => ({
    ...common, member_plan_id, member_payor_id: 30 + member_plan_id, payor, plan_name: NO_PLAN_NAME, is_current_plan: false,
    effective_date: day(-1500), end_date: null, member_insurance_id: `ID ${member_plan_id}4471`, total_claims: 0, details: {}, ...special,
  })
  // The plan is known but has no member ID and is still awaited, so `mainPlanOf` picks it although
  // it has no tier.
  if (member.insurance === 'without ID') {
    return [past(1, insurers.corwen.name, { effective_date: start, member_insurance_id: '', details: { isAwaited: true } })]
  }
  // Differs from the case above by `isOwn`: the member added this plan, so `payor.base` describes
  // it instead of answering with a null plan.
  if (member.insurance === 'typed') return [past(1, insurers.tarrow.name, { effective_date: start, details: { isAwaited: true, isOwn: true } })]
  // Unless the member has two plans, `dental` is empty and this plan counts all claims. With two,
  // each claim is counted for one of them.
  const ofClient = current(plan.id, 31, plan.plan_name, PRIMARY!, claims.filter((claim) => !dental.includes(claim)))
  if (member.insurance === 'new') return [ofClient]
  const [since, until] = [day(-1800), planYear(1).end]
  return [
    ofClient,
    ...member.insurance === 'two plans' ? [current(6, 36, 'Orvia Dental', SECONDARY!, dental)] : [],
    past(7, 'Evergreen', { plan_name: 'Evergreen Community Plan', details: { isTyped: true } }),
    past(8, 'Galloway Health', { plan_name: 'Galloway Gold', effective_date: since, end_date: until, total_claims: countOf(claims, since, until) }),
    past(ENDED, 'Harrow Community Plan', { archived: true }),
  ]
})
/**
 * Makes a copy without `details`; the kept plan still has them.
 */
const listed = ({ details: _, ...plan }: KeptPlan): MemberInsurance => plan
/**
 * Compares with undefined rather than testing for truth, so a tier with the ID 0 would count too.
 * It is also why `setTier` deletes the field.
 */
const isCurrent = ({ plan_tier_raw }: MemberInsurance) => plan_tier_raw !== undefined

export const currentPlansOf = (platform: Platform, member: SampleMember) =>
  insurancesOf(platform, member).filter(isCurrent).sort((a, b) => a.plan_tier_raw! - b.plan_tier_raw!)

/** The plan that the member's figures are about: the first current one, otherwise one that `isAwaited`. */
export function mainPlanOf(platform: Platform, member: SampleMember) {
  // An archived plan loses its tier, so it cannot be found here; the fallback has to rule out
  // archived plans itself.
  const main = currentPlansOf(platform, member)[0]
    ?? insurancesOf(platform, member).find(({ archived, details }) => details.isAwaited && !archived)
  // Undefined if the member has no such plan. Otherwise a copy with two extra flags, so setting a
  // field on it does not change the kept plan.
  return main && {
    ...main, hasLogin: !!main.details.username || !!main.details.isConnection,
    /** Whether the platform can fetch the plan's claims. */
    isCollected: !!main.details.isConnection || isIntegrated(main),
  }
}
/**
 * Looks the insurer up by name because plans store no insurer ID. A name that the member typed and
 * that is not in the list counts as not integrated.
 */
const isIntegrated = ({ payor }: MemberInsurance) => !!payors().find(({ name }) => name === payor)?.scraper_integrated

/**
 * Gives the profile its insurance fields, worked out anew from the kept plans. An awaited plan
 * counts for `has_member_plan` but not for `current_plans`: the member 'without ID' gets true, an
 * empty name and an empty list.
 */
export function planInProfile(platform: Platform, member: SampleMember): Partial<MemberProfile> {
  const main = mainPlanOf(platform, member)
  // The placeholder name is an internal marker, so the profile shows an empty name instead.
  const nameOf = ({ plan_name }: MemberInsurance) => plan_name === NO_PLAN_NAME ? '' : plan_name!
  // `is_tfa_active` holds while the session keeps a pending code for this very insurer record, and
  // ends when the code is submitted. The type comes from the name alone: 'Orvia Dental' is dental,
  // and a name without that word is medical.
  return {
    has_member_plan: !!main, plan_name: main ? nameOf(main) : '',
    member_payor: main ? {
      id: main.member_payor_id, is_tfa_active: member.session.insurance_portal_data?.member_payor_id === main.member_payor_id,
    } : null,
    current_plans: currentPlansOf(platform, member).map((one) => ({
      id: one.member_plan_id, name: nameOf(one), plan_name: nameOf(one), insurance_type: /dental/i.test(nameOf(one)) ? 'Dental' : 'Medical',
      // Plans that members add have no file yet.
      plan_benefit_file: one.member_plan_id === plan.id ? documentAddress('Summary of Benefits') : undefined,
    })),
  }
}

/**
 * Turns a failed lookup into a 404, so the handlers can use the plan without checking.
 */
function found(plan?: KeptPlan) {
  if (!plan) throw new Refusal(404, { detail: 'Not found.' })
  return plan
}
/**
 * IDs from the path are text and plan IDs are numbers, hence the conversion.
 */
const planWith = ({ member, platform }: Asked, id: unknown) =>
  found(insurancesOf(platform, member).find((one) => one.member_plan_id === Number(id)))
/** A plan, by the id of its insurer's record. If the record has several plans, `member_plan_id` says which. */
const recordWith = ({ ids: [id], member, platform, query: { member_plan_id } }: Asked) =>
  found(insurancesOf(platform, member).find((one) =>
    one.member_payor_id === Number(id) && (!member_plan_id || one.member_plan_id === Number(member_plan_id))))

/** Only current plans have a tier. */
function setTier(plan: KeptPlan, id?: number | null) {
  // Undefined, null or an unknown ID finds no tier, and the plan becomes historic.
  const tier = TIERS.find((one) => one.id === id)
  // Both fields are removed first. Otherwise a plan that loses its tier would keep the old values,
  // since the assignment below adds none in that case.
  delete plan.plan_tier
  delete plan.plan_tier_raw
  Object.assign(plan, { is_current_plan: !!tier }, tier && { plan_tier: tier.display_text, plan_tier_raw: tier.id })
}

/** A plan that leaves the archive gets its old tier back, unless another plan has that now. */
function toggleArchive({ member, platform }: Asked, plan: KeptPlan) {
  // Checked before anything changes, so the refused plan remains archived.
  if (plan.member_plan_id === ENDED) throw new Refusal(400, { message: 'This plan has ended and stays in the archive.' })
  // The tier is read now because `setTier` deletes it further down.
  const { details, plan_tier_raw } = plan
  // Two flags say the same thing to different readers and have to change together.
  plan.archived = plan.member_payor_archived = !plan.archived
  if (plan.archived) details.formerTier = plan_tier_raw
  // If a primary plan is archived and another becomes primary meanwhile, the first returns as
  // historic. A plan that had no tier before has an undefined `formerTier` and stays without one
  // whichever way this turns out.
  const isFree = insurancesOf(platform, member).every((one) => one.plan_tier_raw !== details.formerTier)
  setTier(plan, !plan.archived && isFree ? details.formerTier : undefined)
}

/** Saves what the member enters about a plan, and answers their login as the insurer's portal would. */
function enter({ member, platform }: Asked, plan: KeptPlan, entry: MemberPayorEntry): SavedMemberPayor {
  const { member_insurance_id, password, plan: told, username } = entry
  // Comes before the first change, so a refused entry leaves the plan as it was. `add` relies on
  // this as well.
  if (member_insurance_id === '0000') throw new Refusal(400, { data: { member_insurance_id: ['No member has this ID.'] } })
  const { details, member_payor_id } = plan
  // An empty or missing ID keeps the one already stored.
  if (member_insurance_id) plan.member_insurance_id = member_insurance_id
  // A typed name wins over a chosen plan. If neither gives a name, the plan keeps its present one.
  const plan_name = told?.name ?? plansOf().find(({ id }) => id === told?.plan_id)?.name
  if (plan_name) plan.plan_name = plan_name
  // A negative `plan_id` stands for a name that the member typed. Without an ID the flag stays as
  // it is.
  if (told?.plan_id) details.isTyped = told.plan_id < 0
  if (told?.insurance_status) {
    details.isAwaited = false
    // A current plan takes the tier told, else the one it has, else primary. Another status gives
    // undefined, which makes the plan historic.
    const tier = told.insurance_status === CURRENT!.id ? told.tier ?? plan.plan_tier_raw ?? PRIMARY!.id : undefined
    // The plan replaces the one that had its tier.
    for (const one of insurancesOf(platform, member)) if (isCurrent(one) && one.plan_tier_raw === tier) setTier(one)
    // Has to follow the loop, which clears the tier from its present holder, and that may be this
    // very plan. The `isCurrent` test there keeps an undefined tier from matching plans that have
    // none.
    setTier(plan, tier)
  }

  const word = password && decrypted(password)
  // Tests for undefined, so an empty username is stored and clears the login, while an entry
  // without the field leaves login and validity alone.
  if (username !== undefined) {
    details.username = username
    plan.is_credentials_valid = word !== 'wrong'
  }
  // No login was tried, so the answer is the record's ID alone.
  if (!word) return { id: member_payor_id }
  // The password decides the outcome: 'wrong' fails, 'code' succeeds but asks for a second step,
  // and another word succeeds at once.
  const login = { login_status: word !== 'wrong', tfa_status: word === 'code' }
  const portal = login.tfa_status ? { ...login, tfa_data_string: 'pending-code', member_payor_id } : login
  // The insurer's portal wants a code. Until the member enters it, each sign-in asks for it again.
  if (login.tfa_status) member.session.insurance_portal_data = portal
  // The ID lets the app go on with this record, also right after the plan was added.
  return { id: member_payor_id, insurance_portal_data: portal }
}

/**
 * Adds a plan for an insurer from the list or for one that is not on it. In the second case the
 * text sent as `payor` becomes the insurer's name.
 */
function add(asked: Asked): SavedMemberPayor {
  const { body, member, platform } = asked
  // One new number serves as both plan ID and record ID, so a plan added here has an insurer
  // record to itself.
  const id = platform.newId()
  const added: KeptPlan = {
    member_plan_id: id, member_payor_id: id, payor: payors().find((one) => one.id === body.payor)?.name ?? String(body.payor),
    plan_name: NO_PLAN_NAME, effective_date: day(), total_claims: 0, details: { isOwn: true, isAwaited: true },
  }
  // Runs before the plan joins the list, so a refused member ID adds nothing.
  const saved = enter(asked, added, body)
  insurancesOf(platform, member).push(added)
  return saved
}

/** Adds a plan after the sign-in at an insurer's page. A second sign-in there changes nothing. */
export function connect({ member, platform }: Asked, isMeant: (payor: PayorOption) => boolean) {
  // Callers say how to recognize the insurer, for example by its ID, as `payor.oauth_connections`
  // does.
  const payor = payors().find(isMeant)?.name
  const plans = insurancesOf(platform, member)
  // An unknown insurer is passed over in silence. A plan of the same insurer that was added by
  // hand does not block the connection, as it lacks `isConnection`.
  if (!payor || plans.some((one) => one.details.isConnection && one.payor === payor)) return
  const id = platform.newId()
  // The plan starts as awaited and without a tier, so it is not current until the member says so
  // through `enter`.
  plans.push({
    member_plan_id: id, member_payor_id: id, payor, plan_name: NO_PLAN_NAME, effective_date: day(), details: { isAwaited: true, isConnection: true },
  })
}

/**
 * Maps the app's calls to the functions above. Calls under `payor.` find a plan by its insurer
 * record, those under `plan.` by the plan's own ID.
 */
export const payor: Handlers = {
  payor_choices: { GET: () => payors().map(({ display_text, id }) => ({ id, display_text })) },
  insurance_payor_type_ahead: { GET: ({ origin, query }) => pageOf(payors(origin), query) },
  member_plan_choices: { GET: ({ query }) => pageOf(plansOf(query.payor), query) },
  get_empty_payor: {
    GET: ({ ids: [id], member, platform }) => {
      // The insurer's name links its ID to the member's plans. The answer repeats the ID if the
      // member has a plan there, and is null otherwise.
      const name = payors().find((one) => one.id === Number(id))?.name
      return { payor_id: insurancesOf(platform, member).some((one) => one.payor === name) ? Number(id) : null }
    },
  },
  add_member_payor: { POST: add },
  unkown_payor_add: { POST: add },
  'payor.base': {
    GET: (asked): MemberPayor => {
      const one = recordWith(asked)
      // An awaited plan that the member did not add is answered with a null `plan`, as it is still
      // unknown which one it is. One that they added is described, but with a null
      // `insurance_status` until they give it.
      const { isAwaited, isOwn, isTyped, username } = one.details
      return {
        id: one.member_payor_id, payor: one.payor!, member_insurance_id: one.member_insurance_id, username: username || null,
        is_payor_scraper_integrated: isIntegrated(one),
        plan: isAwaited && !isOwn ? null : {
          id: one.member_plan_id, name: one.plan_name!, tier: one.plan_tier_raw,
          insurance_status: isAwaited ? null : (isCurrent(one) ? CURRENT! : HISTORIC!).id,
          is_other_plan: !!isTyped, is_manually_added_or_has_errors: !!isOwn || !one.member_insurance_id,
        },
      }
    },
    PUT: (asked) => enter(asked, recordWith(asked), asked.body),
  },
  'payor.verify': { GET: () => ({}) },
  'payor.toggle_archive': { POST: (asked) => { toggleArchive(asked, recordWith(asked)) } },
  'payor.oauth_connections': {
    // Connected plans are listed here, and `insurance_payors_list` leaves them out, so the two
    // lists do not overlap.
    GET: ({ member, platform }): PayorOAuthConnection[] => insurancesOf(platform, member).filter(({ details }) => details.isConnection).map(listed),
    POST: (asked) => { connect(asked, ({ id }) => id === Number(asked.body.payor)) },
  },
  'payor_2FA.submit_code': { POST: ({ member }) => { delete member.session.insurance_portal_data } },

  insurance_payors_list: {
    // With an ID the answer is that one plan, even a connected one; without an ID it is the list.
    GET: (asked) => asked.ids.length ? listed(planWith(asked, asked.ids[0]))
      : insurancesOf(asked.platform, asked.member).filter(({ details }) => !details.isConnection).map(listed),
  },
  'plan.toggle_archive': { POST: (asked) => { toggleArchive(asked, planWith(asked, asked.ids[0])) } },
  scraper_login: {
    // Repeats the pending login until `payor_2FA.submit_code` deletes it. After that, or if no
    // code was wanted, the field is undefined.
    POST: ({ member }): Partial<SavedMemberPayor> => ({ insurance_portal_data: member.session.insurance_portal_data }),
  },

  generate_url: {
    // The account's name, made of member and hub, has to be spelled just as in `get_member_token`,
    // which looks it up later. The return address is passed on still encoded, and the hub page
    // decodes it.
    GET: ({ ids: [hub], member, origin, query }) =>
      ({ url: `${origin}/connection-hub?${new URLSearchParams({ account: `${member.name} at ${hub}`, to: query.portal_redirect_url! })}` }),
  },
  get_member_token: { GET: ({ ids: [hub], member, platform }) => ({ hasValidToken: hubAccounts(platform).has(`${member.name} at ${hub}`) }) },
}

/**
 * The set is made at first use and kept on the platform, not per member, which is why its entries
 * contain the member's name.
 */
const hubAccounts = (platform: Platform) => (platform.kept.hubAccounts ??= new Set()) as Set<string>

/**
 * Each page offers links for the ways a sign-in can end. The insurers' pages keep no state, so the
 * plan is added when the app reports back.
 */
export const pages: Pages = {
  'insurer-sign-in': ({ searchParams }) => {
    // `state` goes back unchanged, on refusal too, so the app can tell which request is being
    // answered.
    const back = (answer: Record<string, string>) => `/?${new URLSearchParams({ ...answer, state: searchParams.get('state') ?? '' })}`
    return outsidePage('Sign in to your insurance', [
      { text: 'Sign in and share my claims', to: back({ code: crypto.randomUUID() }) },
      { text: 'Refuse', to: back({ error: 'access_denied' }) },
    ])
  },
  'quenby-sign-in': ({ searchParams }) => {
    // Here the answer stands behind a second `#` and carries an access token directly, where the
    // other insurer's page returns a code in the query.
    const back = (answer: Record<string, string>) => `/#/callback/quenby#${new URLSearchParams({ ...answer, state: searchParams.get('state') ?? '' })}`
    return outsidePage('Quenby', [
      { text: 'Sign in and share my claims', to: back({ access_token: crypto.randomUUID() }) },
      { text: 'Refuse', to: back({ error: 'access_denied' }) },
    ])
  },
  'connection-hub': ({ pathname, searchParams }, platform) => {
    // The address arrives in Base64, and the link to this same page below has to encode it again.
    const address = atob(searchParams.get('to') ?? '')
    const account = searchParams.get('account') ?? ''
    // Joins with `&` if the address already has a query, and with `?` if not.
    const back = (status_code: string) => `${address}${address.includes('?') ? '&' : '?'}status_code=${status_code}`
    // Tests for presence, because the link sends `connected` without a value.
    if (searchParams.has('connected')) {
      // Recorded before the redirect, so the token check succeeds once the app is open again.
      hubAccounts(platform).add(account)
      return new Whole('', 302, { 'Content-Type': 'text/html', Location: back('success') })
    }
    const connected = (to: string) => `${pathname}?${new URLSearchParams({ account, to: btoa(to), connected: '' })}`
    // Connecting comes back to this page first, to record the account. Failing and cancelling go
    // straight to the app and leave the set unchanged.
    return outsidePage('Connection hub', [
      { text: 'Connect my account', to: connected(address), onPhone: connected(address.replace('/#', '/back-to-app#')) },
      { text: 'Fail to connect', to: back('failed') },
      { text: 'Cancel', to: back('cancelled') },
    ])
  },
}
