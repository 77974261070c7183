import { defineEdition } from '../define_edition'

export const edition = defineEdition('ambrell', {
  APP_PORTAL: 'ambrell',
  CLIENT_NAME: 'Ambrell',
  PALETTE: {
    primaryBase: '#5a3da3', accentBase: '#482f87', primaryActive: '#352168',
    primaryBaseLg: '#d8cdf5', primaryLight: '#f3effd', brand: '#44307f',
    secondary: '#ffd166', active: '#7b57d6', blackish: '#221a3b',
  },
})
