import { Orvia } from '@/core/orvia'

/** Analytics section of the provider search and the profiles it leads to. */
export const SEARCH_SECTION = 'Search Results or Care Provider Profile'

/**
 * Analytics section for a booking's events: `SEARCH_SECTION` if it began
 * in the provider search. Undefined keeps the section of the page.
 */
export const searchSection = () => {
  const { mixpanelPageName: page, mixpanelSectionName: section } = Orvia.rootScope
  return page === 'Find Care' && section === 'Search Results' ? SEARCH_SECTION : undefined
}
