import { defineEdition } from '../define_edition'

export const edition = defineEdition('velmont', {
  APP_PORTAL: 'velmont',
  CLIENT_NAME: 'Velmont',
  COPYRIGHT_NAME: 'Velmont Health',
  THEME_URLS: { patientPortalLink: 'https://portal.velmont.example/' },
  SSO_URLS: {
    MESSAGING: 'messages/', VISIT_SUMMARY: 'visit-summaries/', MEDICATIONS: 'medications/', LABS: 'labs/', ALLERGIES: 'allergies/',
    CLINICAL_SUMMARY: 'health-summary/',
  },
  PALETTE: {
    primaryBase: '#2a3f9d', accentBase: '#203283', primaryActive: '#172566',
    primaryBaseLg: '#c6cff6', primaryLight: '#edf0fc', brand: '#1d2f7c',
    secondary: '#ff9a7b', active: '#3d6ae0', blackish: '#181d3a',
  },
})
