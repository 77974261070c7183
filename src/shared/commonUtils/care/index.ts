export { createDataForTypeAheadSearchResultsProvider } from './createDataForTypeAheadSearchResultsProvider'
export { get_virtual_choice_id } from './get_virtual_choice_id'
export { getTiersData } from './getTiersData'
export { getSpecialCareFormData, goToSpecialCare } from './goToSpecialCare'
