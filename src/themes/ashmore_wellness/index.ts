import { defineEdition } from '../define_edition'

export const edition = defineEdition('ashmore_wellness', {
  APP_PORTAL: 'ashmore_wellness',
  CLIENT_NAME: 'Ashmore Wellness',
  PALETTE: {
    primaryBase: '#6b4a2b', accentBase: '#543920', primaryActive: '#3d2915',
    primaryBaseLg: '#ead6bd', primaryLight: '#faf4ec', brand: '#4d3520',
    secondary: '#a8d5a2', active: '#a0672e', blackish: '#2b2118',
  },
})
