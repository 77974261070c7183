import { defineEdition } from '../define_edition'

export const edition = defineEdition('pendra', {
  APP_PORTAL: 'pendra',
  CLIENT_NAME: 'Pendra',
  SHOW_POWERED_BY: true,
  PALETTE: {
    primaryBase: '#7d2760', accentBase: '#661d4e', primaryActive: '#4c133a',
    primaryBaseLg: '#eec8de', primaryLight: '#fbeff6', brand: '#5e1c49',
    secondary: '#ffb27a', active: '#b0488a', blackish: '#2f1527',
  },
})
