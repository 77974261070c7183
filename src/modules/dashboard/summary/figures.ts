/*
 * Turns the dashboard's raw answers into the figures for the summary cards. Both exported
 * functions accept missing input and share one helper for progress.
 */
import { numberOf } from '@/core/texts/numberOf'
import type { ClaimsAndFinancials } from '@/modules/claims_financials/claimsFinancialsService'
import { programDescription } from '@/shared/menu/heroCarousel'
import type { DashboardDetails } from '../dashboardService'

/**
 * A whole of 0 gives 0 instead of dividing by zero. Three of 4 gives 75, and there is no upper
 * limit: 150 of 100 gives 150.
 */
const percentage = (part: number, whole: number) => whole ? Math.round(part / whole * 100) : 0

/** The member's first wellness program, with their progress. */
export function programOf(details?: DashboardDetails) {
  const [program] = details?.programs?.dashboard_visible_programs ?? []
  if (!program) return undefined
  const { completed_challenges_count: completed = 0, total_challenges: total = 0 } = program
  // Without the check for a total above 0, a program with no challenges would count as complete,
  // since 0 equals 0.
  return {
    name: program.program_name, title: program.program_title || program.program_name,
    description: programDescription(program), image: program.program_dashboard_image,
    progress: percentage(completed, total), isComplete: total > 0 && completed === total,
  }
}

/** The insurer's own figures come first, as they are newer. */
export function financialsOf(details: DashboardDetails = {}, claims?: ClaimsAndFinancials) {
  const { has_current_plan, max_out_of_pocket } = details
  const paid = numberOf(details.out_of_pocket_paid) ?? 0
  // An insurer's figure of 0 still counts, as ?? gives way to null and undefined alone.
  const amount = numberOf(claims?.individual_out_of_pocket_progress) ?? paid
  const maximum = numberOf(claims?.individual_max_out_of_pocket) ?? numberOf(max_out_of_pocket) ?? 0
  return { paid, hasPlan: !!has_current_plan, amount, maximum, progress: percentage(amount, maximum) }
}
