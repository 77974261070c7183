/*
 * Reads the dashboard's data from the platform and registers itself as dashboardService. Two of
 * the reads go through the cache service, the featured content is requested directly. On sign-in a
 * listener asks for one of the two ahead of time and drops a failure silently, so nothing depends
 * on that request succeeding.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import type { DashboardApiDetails, VisibleProgram } from '@/shared/menu/menuSources'

export interface FeaturedContent {
  title?: string
  /** HTML. */
  description?: string
  video_url?: string
  detail_image?: string
}

export interface DashboardDetails {
  points?: number
  fitness_score?: number
  out_of_pocket_paid?: number
  max_out_of_pocket?: number
  has_current_plan?: boolean
  health_timeline?: { history?: { description: string, time: string }[], new_history_count?: number }
  source_count?: number
  challenge?: { id: number, challenge?: { name?: string }, description?: string } | null
  programs?: { dashboard_visible_programs?: VisibleProgram[] }
}

const { APIUrls: { endpoints }, SERVICE_CACHE_TIME } = OV_CONSTANTS

export class DashboardService {
  constructor(private services: Services) {}

  /**
   * The endpoint is passed for both of the first two arguments, and clearDashboardCache names its
   * entry by the same endpoint.
   */
  #read = <T>(endpoint: string, useCache: boolean) =>
    this.services.cacheService.cacheApiCall<T>(endpoint, endpoint, SERVICE_CACHE_TIME.dashboard, useCache)

  /**
   * Callers have to ask for cached figures explicitly, as the default is a fresh read.
   */
  getDetails = (useCache = false) => this.#read<DashboardDetails>(endpoints.dashboard, useCache)
  getDashboardDetails = (useCache = false) => this.#read<DashboardApiDetails>(endpoints.dashboard_api, useCache)
  /**
   * Covers the entry behind getDashboardDetails. What getDetails has cached under its own endpoint
   * stays.
   */
  clearDashboardCache() { this.services.cacheService.clearCache(endpoints.dashboard_api) }
  getFeatureContentDetail = () =>
    this.services.Divurodarez.one(endpoints.dashboard_feature_content).get<FeaturedContent>()
}

declare module '@/core/orvia' {
  interface Services { dashboardService: DashboardService }
}
Orvia.service('dashboardService', (services) => new DashboardService(services))

// Loads the figures ahead, as sign-in leads to the dashboard. Ignores the cache, which could be another member's.
Orvia.listen('isLoggedIn', (isSignedIn) => {
  if (isSignedIn) Orvia.services.dashboardService.getDashboardDetails().catch(() => {})
})
