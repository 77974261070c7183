export { changeLanguage } from './changeLanguage'
export { getClientLanguageCode } from './getClientLanguageCode'
export { getCurrentLanguage } from './getCurrentLanguage'
export { getCurrentLanguageCode } from './getCurrentLanguageCode'
