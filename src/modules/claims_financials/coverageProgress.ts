import { numberOf } from '@/core/texts/numberOf'
import type { ClaimsAndFinancials, FinancialFigures } from './claimsFinancialsService'

export type Category = 'Individual' | 'Family' | 'Two_Person'
export type Network = 'inNetwork' | 'outNetwork'

/** What the member has paid so far, and the most they have to pay. */
export interface DeductibleProgress {
  deductible: number
  maxDeductible: number
  outOfPocket: number
  maxOutOfPocket: number
  deductiblePercentage: number
  outOfPocketPercentage: number
}
export type Tiers = Record<string, DeductibleProgress>
export type DeductibleData = Record<Category, Partial<Record<Network, Tiers>>>

export interface CoverageProgress {
  deductibleData: DeductibleData
  /** The networks that have figures. */
  tabKeys: Record<Category, Network[]>
  selectedTab: Network
  /** There are figures for the member alone and for the family. */
  canSwitch: boolean
}

/** Figures without a tier name belong to this tier. */
export const FIRST_TIER = 'Tier 1'

const NETWORKS = { inNetwork: 'in', outNetwork: 'out' } as const
const networks = Object.keys(NETWORKS) as Network[]

const percentage = (paid: number, limit: number) => limit ? Math.round(paid / limit * 100) : 0

function progressOf(figures: FinancialFigures, kind: 'individual' | 'family' | 'two_person', network: Network) {
  const figure = (measure: string) =>
    numberOf((figures as Record<string, unknown>)[`${kind}_${NETWORKS[network]}_${measure}`]) ?? 0
  const [deductible, maxDeductible, outOfPocket, maxOutOfPocket] =
    ['deductible', 'max_deductible', 'out_of_pocket', 'max_out_of_pocket'].map(figure) as [number, number, number, number]
  if (!maxDeductible && !maxOutOfPocket) return undefined
  return {
    deductible, maxDeductible, outOfPocket, maxOutOfPocket,
    deductiblePercentage: percentage(deductible, maxDeductible),
    outOfPocketPercentage: percentage(outOfPocket, maxOutOfPocket),
  }
}

const hasFigures = (figures?: object | null) => !!figures && Object.keys(figures).length > 0

/** The people whose figures members can choose to see. */
export const categoriesOf = ({ two_person_financials }: ClaimsAndFinancials): { id: Category, name: string }[] => [
  { id: 'Individual', name: 'Individual' },
  // Some insurers send zeros for what a plan doesn't have, so zeros alone don't count.
  Object.values(two_person_financials ?? {}).some(numberOf) ? { id: 'Two_Person', name: 'Two Person' } : { id: 'Family', name: 'Family' },
]

export function coverageProgress(answer: ClaimsAndFinancials): CoverageProgress {
  const { family_financials, individual_financials, other_tiers_financials, plan_tiers_financials, two_person_financials } = answer
  const deductibleData: DeductibleData = { Individual: {}, Family: {}, Two_Person: {} }

  function add(tier: string, category: Category, ...[figures, kind, network]: Parameters<typeof progressOf>) {
    const progress = progressOf(figures, kind, network)
    if (progress) (deductibleData[category][network] ??= {})[tier] = progress
  }
  for (const network of networks) {
    add(FIRST_TIER, 'Individual', individual_financials ?? {}, 'individual', network)
    add(FIRST_TIER, 'Family', family_financials ?? {}, 'family', network)
  }
  add(FIRST_TIER, 'Two_Person', two_person_financials ?? {}, 'two_person', 'inNetwork')

  const tabsOf = (category: Category) => networks.filter((network) => deductibleData[category][network])
  const tabKeys = { Individual: tabsOf('Individual'), Family: tabsOf('Family'), Two_Person: tabsOf('Two_Person') }

  // Add the other tiers only after `tabKeys` is set, as they get no tabs.
  if (hasFigures(plan_tiers_financials) && hasFigures(other_tiers_financials)) {
    for (const [tier, others] of Object.entries(other_tiers_financials!)) {
      const figures = { ...others, ...plan_tiers_financials![tier] }
      for (const network of networks) {
        add(tier, 'Individual', figures, 'individual', network)
        add(tier, 'Family', figures, 'family', network)
      }
    }
  }
  return {
    deductibleData, tabKeys,
    selectedTab: tabKeys.Two_Person[0] ?? tabKeys.Individual[0] ?? tabKeys.Family[0] ?? 'inNetwork',
    canSwitch: tabKeys.Individual.length > 0 && tabKeys.Family.length > 0,
  }
}
