import { THEME_CONSTANTS } from '../edition'

/** The style sheet reads each colour of the edition as `--palette-` and its name. */
export function applyPalette() {
  for (const [name, color] of Object.entries(THEME_CONSTANTS.PALETTE)) {
    document.documentElement.style.setProperty(`--palette-${name}`, color)
  }
}
