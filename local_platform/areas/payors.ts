import { OV_CONSTANTS } from '@/core/constants'
import type { MemberInsurance, PayorOAuthConnection } from '@/modules/settings/insurance/insurancePayorsService'
import type {
  ChoicePage, MemberPayor, MemberPayorEntry, PayorOption, PlanChoice, SavedMemberPayor,
} from '@/modules/settings/insurance/payorService'
import type { SampleMember } from '../members'
import { Refusal, Whole } from '../platform'
import { outsidePage } from '../outside_page'
import type { Handlers, Platform } from '../platform'
import { decrypted } from '../secrets'
import type { Pages } from '../server'
import { day, insurers, plan, planYear } from '../world'

const { INSURANCE_STATUS: [CURRENT], INSURANCE_TIER: [PRIMARY, SECONDARY] } = OV_CONSTANTS
const PAGE_SIZE = 10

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

const plansOf = (payorId?: string): PlanChoice[] => payors()
  .filter(({ id }) => !payorId || id === Number(payorId))
  .flatMap(({ id, name }) => ['Choice PPO', 'Basic HMO', 'Gold'].map((kind, index) =>
    ({ id: id * 10 + index, name: `${name} ${kind}` })))

function pageOf<Choice extends PlanChoice>(choices: Choice[], query: Record<string, string>): ChoicePage<Choice> {
  const { page = '1', search = '' } = query
  const found = choices.filter(({ name }) => name.toLowerCase().includes(search.toLowerCase()))
  const end = Number(page) * PAGE_SIZE
  return { results: found.slice(end - PAGE_SIZE, end), next: found.length > end ? Number(page) + 1 : null }
}

// The member's own

export const insurancesOf = (platform: Platform, member: SampleMember) => platform.own(member, 'insurances', (): MemberInsurance[] => {
  if (member.insurance === 'none') return []
  const { end, start } = planYear()
  const common = { group_number: '20417', archived: false, member_payor_archived: false, is_credentials_valid: true }
  const first: MemberInsurance = {
    ...common, member_plan_id: plan.id, member_payor_id: 31, payor: plan.payor.name, plan_name: plan.plan_name,
    plan_tier: PRIMARY!.display_text, plan_tier_raw: PRIMARY!.id, is_current_plan: true, effective_date: start, end_date: end,
    member_insurance_id: plan.member_number, total_claims: 14,
  }
  const past = (member_plan_id: number, payor: string, special: Partial<MemberInsurance>): MemberInsurance => ({
    ...common, member_plan_id, member_payor_id: 30 + member_plan_id, payor, plan_name: 'Unknown', is_current_plan: false,
    effective_date: day(-1500), end_date: null, member_insurance_id: `ID ${member_plan_id}4471`, total_claims: 0, ...special,
  })
  if (member.insurance === 'without ID') return [past(1, insurers.corwen.name, { effective_date: start, member_insurance_id: '' })]
  if (member.insurance === 'typed') return [past(1, insurers.tarrow.name, { effective_date: start })]
  return [
    first,
    ...member.insurance === 'two plans' ? [{
      ...first, member_plan_id: 6, member_payor_id: 36, plan_name: 'Orvia Dental',
      plan_tier: SECONDARY!.display_text, plan_tier_raw: SECONDARY!.id,
    }] : [],
    past(7, 'Evergreen', { plan_name: 'Evergreen Community Plan' }),
    past(8, 'Galloway Health', { plan_name: 'Galloway Gold', end_date: day(-400), total_claims: 23 }),
    past(9, 'Harrow Community Plan', { archived: true }),
  ]
})
const insuranceOf = (platform: Platform, member: SampleMember, id: unknown) => {
  const found = insurancesOf(platform, member).find((one) => one.member_plan_id === Number(id))
  if (!found) throw new Refusal(404, { detail: 'Not found.' })
  return found
}
const connectionsOf = (platform: Platform, member: SampleMember) =>
  platform.own(member, 'insurer connections', (): PayorOAuthConnection[] => [])

/** Insurers whose portal has let the platform in. */
export const loginsOf = (platform: Platform, member: SampleMember) => platform.own(member, 'portal logins', () => new Set<number>())

/** What the insurer's portal says to the credentials. */
function signIn(platform: Platform, member: SampleMember, { member_insurance_id, password }: MemberPayorEntry, id: number): SavedMemberPayor {
  if (member_insurance_id === '0000') throw new Refusal(400, { data: { member_insurance_id: ['No member has this ID.'] } })
  if (!password) return { id }
  const word = decrypted(password)
  if (word !== 'wrong') loginsOf(platform, member).add(id)
  return {
    id, insurance_portal_data: {
      login_status: word !== 'wrong', tfa_status: word === 'code',
      ...word === 'code' && { tfa_data_string: 'pending-code', member_payor_id: id },
    },
  }
}

function add(platform: Platform, member: SampleMember, body: MemberPayorEntry): SavedMemberPayor {
  const insurances = insurancesOf(platform, member)
  const member_plan_id = 100 + insurances.length
  const saved = signIn(platform, member, body, member_plan_id)
  const added: MemberInsurance = {
    member_plan_id, member_payor_id: saved.id, payor: payors().find(({ id }) => id === body.payor)?.name ?? String(body.payor),
    plan_name: body.plan?.name ?? plansOf().find(({ id }) => id === body.plan?.plan_id)?.name ?? 'Unknown',
    member_insurance_id: body.member_insurance_id, effective_date: day(), total_claims: 0,
  }
  insurances.push(added)
  place(insurances, added, body.plan)
  noteMainPlan(member, insurances)
  return saved
}

/** The profile names the plan that the member's figures are about. */
function noteMainPlan({ profile }: SampleMember, insurances: MemberInsurance[]) {
  const main = insurances.find(({ plan_tier_raw }) => plan_tier_raw === PRIMARY!.id) ?? insurances[0]!
  Object.assign(profile, {
    has_member_plan: true, member_payor: { id: main.member_payor_id }, plan_name: main.plan_name === 'Unknown' ? '' : main.plan_name,
  })
}

/** A current plan takes the place of the one that had its tier. */
function place(insurances: MemberInsurance[], changed: MemberInsurance, plan: MemberPayorEntry['plan']) {
  if (!plan?.insurance_status) return
  const tier = [PRIMARY!, SECONDARY!].find(({ id }) => id === plan.tier)
  changed.is_current_plan = plan.insurance_status === CURRENT!.id
  for (const one of insurances) if (one === changed || (changed.is_current_plan && one.plan_tier_raw === tier?.id)) delete one.plan_tier_raw
  if (changed.is_current_plan && tier) Object.assign(changed, { plan_tier: tier.display_text, plan_tier_raw: tier.id })
}

export const payor: Handlers = {
  payor_choices: { GET: () => payors().map(({ display_text, id }) => ({ id, display_text })) },
  insurance_payor_type_ahead: { GET: ({ origin, query }) => pageOf(payors(origin), query) },
  member_plan_choices: { GET: ({ query }) => pageOf(plansOf(query.payor), query) },
  get_empty_payor: {
    GET: ({ ids: [id], member, platform }) => {
      const name = payors().find((one) => one.id === Number(id))?.name
      return { payor_id: insurancesOf(platform, member).some((one) => one.payor === name) ? Number(id) : null }
    },
  },
  add_member_payor: { POST: ({ body, member, platform }) => add(platform, member, body) },
  unkown_payor_add: { POST: ({ body, member, platform }) => add(platform, member, body) },
  'payor.base': {
    GET: ({ ids: [id], member, platform, query }): MemberPayor => {
      const found = insurancesOf(platform, member).find((one) => one.member_payor_id === Number(id)
        && (!query.member_plan_id || one.member_plan_id === Number(query.member_plan_id)))
      if (!found) throw new Refusal(404, { detail: 'Not found.' })
      const { member_insurance_id, member_payor_id, member_plan_id, payor, plan_name, plan_tier_raw } = found
      return {
        id: member_payor_id, payor: payor!, member_insurance_id, username: plan_tier_raw === undefined ? null : member.email,
        is_payor_scraper_integrated: !!payors().find(({ name }) => name === payor)?.scraper_integrated,
        plan: plan_name === 'Unknown' ? null : {
          id: member_plan_id, name: plan_name!, tier: plan_tier_raw, insurance_status: plan_tier_raw === undefined ? 2 : 1,
          is_other_plan: payor === 'Evergreen', is_manually_added_or_has_errors: !member_insurance_id,
        },
      }
    },
    PUT: ({ body, ids: [id], member, platform }) => {
      const entry = body as MemberPayorEntry
      const insurances = insurancesOf(platform, member)
      const found = insurances.find((one) => one.member_payor_id === Number(id))
      if (!found) throw new Refusal(404, { detail: 'Not found.' })
      const saved = signIn(platform, member, entry, found.member_payor_id)
      if (entry.member_insurance_id) found.member_insurance_id = entry.member_insurance_id
      place(insurances, found, entry.plan)
      noteMainPlan(member, insurances)
      return saved
    },
  },
  'payor.verify': { GET: () => ({}) },
  'payor.toggle_archive': { POST: () => ({}) },
  'payor.oauth_connections': {
    GET: ({ member, platform }) => connectionsOf(platform, member),
    POST: ({ body, member, platform }) => {
      const name = payors().find(({ id }) => id === Number(body.payor))?.name
      connectionsOf(platform, member).push({ payor: name, effective_date: day() })
    },
  },
  'payor_2FA.submit_code': { POST: () => ({}) },

  insurance_payors_list: {
    GET: ({ ids: [id], member, platform }) => id ? insuranceOf(platform, member, id) : insurancesOf(platform, member),
  },
  'plan.toggle_archive': {
    POST: ({ ids: [id], member, platform }) => {
      const found = insuranceOf(platform, member, id)
      if (found.member_plan_id === 9) throw new Refusal(400, { message: 'This plan has ended and stays in the archive.' })
      found.archived = !found.archived
      found.is_current_plan = false
      delete found.plan_tier_raw
    },
  },
  scraper_login: {
    POST: ({ member }): Partial<SavedMemberPayor> => ({ insurance_portal_data: member.session.insurance_portal_data }),
  },

  generate_url: {
    GET: ({ ids: [hub], member, origin, query }) =>
      ({ url: `${origin}/connection-hub?${new URLSearchParams({ account: `${member.name} at ${hub}`, to: query.portal_redirect_url! })}` }),
  },
  get_member_token: { GET: ({ ids: [hub], member, platform }) => ({ hasValidToken: hubAccounts(platform).has(`${member.name} at ${hub}`) }) },
}

/** Who is signed in at which hub. */
const hubAccounts = (platform: Platform) => (platform.kept.hubAccounts ??= new Set()) as Set<string>

export const pages: Pages = {
  'insurer-sign-in': ({ searchParams }) => {
    const back = (answer: Record<string, string>) => `/?${new URLSearchParams({ ...answer, state: searchParams.get('state') ?? '' })}`
    return outsidePage('Sign in to your insurance', [
      { text: 'Sign in and share my claims', to: back({ code: crypto.randomUUID() }) },
      { text: 'Refuse', to: back({ error: 'access_denied' }) },
    ])
  },
  'quenby-sign-in': ({ searchParams }) => {
    const back = (answer: Record<string, string>) => `/#/callback/quenby#${new URLSearchParams({ ...answer, state: searchParams.get('state') ?? '' })}`
    return outsidePage('Quenby', [
      { text: 'Sign in and share my claims', to: back({ access_token: crypto.randomUUID() }) },
      { text: 'Refuse', to: back({ error: 'access_denied' }) },
    ])
  },
  'connection-hub': ({ pathname, searchParams }, platform) => {
    const address = atob(searchParams.get('to') ?? '')
    const account = searchParams.get('account') ?? ''
    const back = (status_code: string) => `${address}${address.includes('?') ? '&' : '?'}status_code=${status_code}`
    if (searchParams.has('connected')) {
      hubAccounts(platform).add(account)
      return new Whole('', 302, { 'Content-Type': 'text/html', Location: back('success') })
    }
    const connected = (to: string) => `${pathname}?${new URLSearchParams({ account, to: btoa(to), connected: '' })}`
    return outsidePage('Connection hub', [
      { text: 'Connect my account', to: connected(address), onPhone: connected(address.replace('/#', '/back-to-app#')) },
      { text: 'Fail to connect', to: back('failed') },
      { text: 'Cancel', to: back('cancelled') },
    ])
  },
}
