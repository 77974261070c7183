import { defineEdition } from '../define_edition'

export const edition = defineEdition('larkfield', {
  APP_PORTAL: 'larkfield',
  CLIENT_NAME: 'Larkfield',
  PALETTE: {
    primaryBase: '#2d5c38', accentBase: '#22482b', primaryActive: '#18351f',
    primaryBaseLg: '#c7dcb4', primaryLight: '#eff5ea', brand: '#23472c',
    secondary: '#f6c648', active: '#2f7fae', blackish: '#1c2a1f',
  },
})
