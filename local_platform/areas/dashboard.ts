/*
 * Puts together the dashboard's replies from sample content and from what other areas hold for the
 * member. Points, insurance sums, history and challenges are read at each request, so changes made
 * there show up here. The one thing kept by this code is which sign-ins have already been told of
 * an empty patient portal.
 */
import type { DashboardDetails, FeaturedContent } from '@/modules/dashboard/dashboardService'
import type { DashboardApiDetails, VisibleProgram } from '@/shared/menu/menuSources'
import type { SampleMember } from '../members'
import type { Asked, Handlers, Platform } from '../platform'
import { practices, shownDay } from '../world'
import { drawingAddress } from './files'
import { historyOf } from './health_timeline'
import { summaryOf } from './insurance'
import { openChallenges } from './journeys'
import { currentPlansOf } from './payors'
import { accountOf } from './rewards'

/**
 * Depends on the request: a member with a new journey has completed 0 of 4 challenges in the first
 * program, others 3. The marks in double braces are sent as they stand, with `end_date` beside
 * them.
 */
const programs = ({ member, origin }: Asked): VisibleProgram[] => [
  {
    program_name: 'Better Sleep', program_title: 'Better Sleep', dashboard_title: 'Sleep Better in Six Weeks',
    dashboard_description: 'Short lessons for <b>calmer nights</b>, one a day',
    program_description: '<p>Short lessons for calmer nights. You can join until {{ program_end_date }}.</p>',
    program_dashboard_image: drawingAddress('moon-stars'), end_date: shownDay(98),
    internal_redirect_url: '/programs/',
    completed_challenges_count: member.journey === 'new' ? 0 : 3, total_challenges: 4,
  },
  {
    program_name: 'Flu Season', program_title: 'Free Flu Shots Near You',
    program_description: 'At any partner pharmacy until {{ program_end_date }}',
    program_dashboard_image: drawingAddress('syringe'),
    end_date: shownDay(128), link: `${origin}/partner/Free Flu Shots`, completed_challenges_count: 0,
    total_challenges: 0,
  },
  {
    program_name: 'Walking Groups', program_title: 'Walk With Your Neighbors',
    program_description: 'New groups start on {{ program_end_date }}', program_dashboard_image: drawingAddress('footprints'),
    end_date: shownDay(129), completed_challenges_count: 0, total_challenges: 2,
  },
]

const featured = ({ origin }: Asked): FeaturedContent & { headline: string, dashboard_image: string } => ({
  title: 'Heart Health Month', headline: 'Five small habits with <b>big effects</b>',
  dashboard_image: drawingAddress('heart'),
  detail_image: drawingAddress('heart'), video_url: '',
  description: `<p>Your heart works all day. These five habits make it easier:</p>
    <ul><li>Walk for twenty minutes.</li><li>Sleep seven hours.</li><li>Eat one more vegetable.</li>
    <li>Drink water first.</li><li>Call a friend.</li></ul>
    <p>See how you are doing in your <a href="/health-id/timeline/">health timeline</a>,
    or read more at <a href="${origin}/partner/Heart Health">our heart pages</a>.</p>`,
})

/** An empty patient portal is reported once after each sign-in. */
function emptyPortal({ portals }: SampleMember, token: string, { kept }: Platform) {
  // Created on first use and shared by the members of this platform; the token tells the sign-ins
  // apart.
  const told = (kept.toldOfEmptyPortal ??= new Set()) as Set<string>
  if (portals !== 'empty' || told.has(token)) return null
  // Noted before the reply, so a second request with this token gets null, while a new token is
  // told again.
  told.add(token)
  return { portal_name: practices.elmStreet.name }
}

function figures(asked: Asked): DashboardDetails {
  const { member, platform } = asked
  // The defaults cover a summary without these sums, which `Number` below also accepts as text.
  const { individual_max_out_of_pocket = 0, individual_out_of_pocket_progress = 0 } = summaryOf(asked)
  // Entries without a description are dropped before the cut, so they don't use up one of the two
  // places.
  const history = historyOf(asked).filter(({ description }) => description).slice(0, 2).map(({ date, description }) => ({ description, time: date }))
  // The conditional spreads leave keys out instead of sending zeros: without a current plan,
  // `has_current_plan` and both sums are missing. `challenge` is undefined if none is open.
  return {
    points: accountOf(asked).points, ...member.devices === 'sending' && { fitness_score: 71, source_count: 1 },
    ...currentPlansOf(platform, member).length > 0 && {
      out_of_pocket_paid: Number(individual_out_of_pocket_progress), max_out_of_pocket: Number(individual_max_out_of_pocket), has_current_plan: true,
    },
    health_timeline: { history, new_history_count: history.length },
    challenge: openChallenges(asked)[0],
    programs: { dashboard_visible_programs: programs(asked) },
  }
}

export const dashboard: Handlers = {
  dashboard_api: {
    GET: (asked): DashboardApiDetails => ({
      dashboard_visible_programs: programs(asked), featured_content: featured(asked),
      member_portal_info: emptyPortal(asked.member, asked.headers.authorization!, asked.platform),
    }),
  },
  dashboard_feature_content: {
    // The later spread replaces the video address for members of this one organisation.
    GET: (asked) => ({ ...featured(asked), ...asked.member.organisation === 'tarrow' && { video_url: '/videos/welcome' } }),
  },
  dashboard: { GET: figures },
}
