import type { DashboardDetails, FeaturedContent } from '@/modules/dashboard/dashboardService'
import type { DashboardApiDetails, VisibleProgram } from '@/shared/menu/menuSources'
import type { SampleMember } from '../members'
import type { Asked, Handlers, Platform } from '../platform'
import { day, practices, shownDay } from '../world'
import { drawingAddress } from './files'
import { openChallenges } from './journeys'
import { currentPlansOf } from './payors'
import { accountOf } from './rewards'

const programs = (): VisibleProgram[] => [
  {
    program_name: 'Better Sleep', program_title: 'Better Sleep', dashboard_title: 'Sleep Better in Six Weeks',
    dashboard_description: 'Short lessons for <b>calmer nights</b>, one a day',
    program_description: '<p>Short lessons for calmer nights. You can join until {{ program_end_date }}.</p>',
    program_dashboard_image: drawingAddress('moon-stars'), end_date: shownDay(98),
    internal_redirect_url: '/programs/',
    completed_challenges_count: 3, total_challenges: 4,
  },
  {
    program_name: 'Flu Season', program_title: 'Free Flu Shots Near You',
    program_description: 'At any partner pharmacy until {{ program_end_date }}',
    program_dashboard_image: drawingAddress('syringe'),
    end_date: shownDay(128), link: 'https://www.orvia.example/flu-shots/', completed_challenges_count: 0,
    total_challenges: 0,
  },
  {
    program_name: 'Walking Groups', program_title: 'Walk With Your Neighbors',
    program_description: 'New groups start on {{ program_end_date }}', program_dashboard_image: drawingAddress('footprints'),
    end_date: shownDay(129), completed_challenges_count: 0, total_challenges: 2,
  },
]

const featured: FeaturedContent & { headline: string, dashboard_image: string } = {
  title: 'Heart Health Month', headline: 'Five small habits with <b>big effects</b>',
  dashboard_image: drawingAddress('heart'),
  detail_image: drawingAddress('heart'), video_url: '',
  description: `<p>Your heart works all day. These five habits make it easier:</p>
    <ul><li>Walk for twenty minutes.</li><li>Sleep seven hours.</li><li>Eat one more vegetable.</li>
    <li>Drink water first.</li><li>Call a friend.</li></ul>
    <p>See how you are doing in your <a href="/health-id/timeline/">health timeline</a>,
    or read more at <a href="https://www.orvia.example/heart/">our heart pages</a>.</p>`,
}

/** Whoever's portal had no records to give is told once after each sign-in. */
function emptyPortal({ portals }: SampleMember, token: string, { kept }: Platform) {
  const told = (kept.toldOfEmptyPortal ??= new Set()) as Set<string>
  if (portals !== 'empty' || told.has(token)) return null
  told.add(token)
  return { portal_name: practices.elmStreet.name }
}

const figures = (asked: Asked): DashboardDetails => ({
  points: accountOf(asked).points, fitness_score: 71, source_count: 1,
  ...currentPlansOf(asked.platform, asked.member).length > 0 && { out_of_pocket_paid: 420, max_out_of_pocket: 3_000, has_current_plan: true },
  health_timeline: {
    history: [
      { description: `Annual physical at ${practices.harborview.name}`, time: day(-50) },
      { description: 'Flu shot', time: day(-72) },
    ],
    new_history_count: 2,
  },
  challenge: openChallenges(asked)[0],
  programs: { dashboard_visible_programs: programs() },
})

export const dashboard: Handlers = {
  dashboard_api: {
    GET: ({ headers, member, platform }): DashboardApiDetails => ({
      dashboard_visible_programs: programs(), featured_content: featured,
      member_portal_info: emptyPortal(member, headers.authorization!, platform),
    }),
  },
  dashboard_feature_content: {
    GET: ({ member }) => member.organisation === 'tarrow' ? { ...featured, video_url: '/videos/welcome' } : featured,
  },
  dashboard: { GET: figures },
}
