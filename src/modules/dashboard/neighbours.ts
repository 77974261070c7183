import { Orvia } from '@/core/orvia'

/** The aggregator's answer to a finished connection; it goes to the platform as it is. */
export type ConnectResult = Record<string, unknown>
export interface ConnectedSources { connected_sources?: { source: { wellness_types?: string[] } }[] }
/** Amounts come as text. */
export interface ClaimsFigures { individual_out_of_pocket_progress?: string, individual_max_out_of_pocket?: string }

/** What the dashboard uses of areas that are still under construction. */
interface Neighbours {
  claimsFinancialsService: { getClaimsAndFinancials(useCache: boolean): Promise<ClaimsFigures> }
  dodirUPIService: {
    getDodirUPISources(): Promise<ConnectedSources>
    setFunctionPointers(onClose: () => void, onFinish: (error: unknown, result: ConnectResult) => void): void
    humanConnect(mode: 'wellness'): void
    dodirUPIConnect(result: ConnectResult): Promise<{ human_api_public_token?: string }>
  }
  iOSHealthService: { updateAppleHealthData(): void }
  myHealthService: { getHealthDetails(query: { timezone_offset: string }): Promise<{ source_count?: number }> }
  npsUtils: { npsAndAppRatingOnDashboard(): Promise<void> }
}

export const neighbour = <Name extends keyof Neighbours>(name: Name): Neighbours[Name] | undefined =>
  name in Orvia.services ? (Orvia.services as unknown as Neighbours)[name] : undefined
