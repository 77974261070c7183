import { defineEdition } from '../define_edition'

export const edition = defineEdition('brookhale', {
  APP_PORTAL: 'bh_employee',
  CLIENT_NAME: 'Tidra', COPYRIGHT_NAME: 'Brookhale', HEALTH_SYSTEM: 'Brookhale',
  PALETTE: {
    primaryBase: '#0b5c9e', accentBase: '#084a81', primaryActive: '#063760',
    primaryBaseLg: '#b9dcf4', primaryLight: '#e9f4fb', brand: '#0a4270',
    secondary: '#7fd8c3', active: '#1b7fc4', blackish: '#10263a',
  },
})
