/*
 * Checks how raw figures become percentages, network tabs and tiers. The first table reads one
 * tier of one network, the second looks at the tab that opens first and at switching between
 * member and family, and the last test merges the tier records.
 */
import { describe, expect, it } from 'vitest'
import { coverageProgress } from './coverageProgress'

describe('coverageProgress', () => {
  // The expected pair is the deductible percentage, then the out-of-pocket one. 333.5 of 1000 is
  // 33.35 and rounds to 33. Without either limit there is no entry at all, hence undefined.
  it.each([
    ['texts', { individual_in_deductible: '$300.00', individual_in_max_deductible: '1,000' }, [30, 0]],
    ['part of a percent', { individual_in_deductible: 333.5, individual_in_max_deductible: 1000 }, [33, 0]],
    ['no deductible', { individual_in_deductible: '', individual_in_max_deductible: 0, individual_in_max_out_of_pocket: 2000 }, [0, 0]],
    ['no limits at all', { individual_in_deductible: 300 }, undefined],
  ])('reads %s', (_, individual_financials, expected) => {
    const progress = coverageProgress({ individual_financials }).deductibleData.Individual.inNetwork?.['Tier 1']
    expect(progress && [progress.deductiblePercentage, progress.outOfPocketPercentage]).toEqual(expected)
  })

  // A single limit is enough for a network to count as having figures.
  const own = (network: string) => ({ [`individual_${network}_max_deductible`]: 1000 })
  it.each([
    ['the member\'s own network comes first', { individual_financials: own('out'), family_financials: { family_in_max_deductible: 9 } }, 'outNetwork', true],
    ['two persons have one network', { individual_financials: own('out'), two_person_financials: { two_person_in_max_deductible: 9 } }, 'inNetwork', false],
  ])('%s', (_, answer, selectedTab, canSwitch) => {
    expect(coverageProgress(answer)).toMatchObject({ selectedTab, canSwitch })
  })

  it('lays a tier\'s two records together, behind the plan\'s own figures', () => {
    const { deductibleData, tabKeys } = coverageProgress({
      individual_financials: own('in'),
      other_tiers_financials: { Wide: { individual_in_max_deductible: 1, individual_out_max_deductible: 5 }, Near: own('in') },
      plan_tiers_financials: { Wide: { individual_in_max_deductible: 2 } },
    })
    expect(Object.keys(deductibleData.Individual.inNetwork!)).toEqual(['Tier 1', 'Wide', 'Near'])
    expect(deductibleData.Individual.inNetwork!.Wide!.maxDeductible).toBe(2)
    // `Wide` has an out-of-network limit of 5 but gets no tab, because the tabs are fixed before
    // the named tiers are added.
    expect(tabKeys.Individual).toEqual(['inNetwork'])
  })
})
