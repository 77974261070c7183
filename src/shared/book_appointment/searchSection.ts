import { Orvia } from '@/core/orvia'

/** Analytics section of the provider search and the profiles it leads to. */
export const SEARCH_SECTION = 'Search Results or Care Provider Profile'

/** For events of a booking that began in the search. Others keep the section of their page. */
export const searchSection = () => {
  const { mixpanelPageName: page, mixpanelSectionName: section } = Orvia.rootScope
  return page === 'Find Care' && section === 'Search Results' ? SEARCH_SECTION : undefined
}
