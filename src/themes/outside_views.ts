import type { Palette } from './edition'

type Color = keyof Palette
type Roles = Record<string, Color>

/** Values that only views from outside packages read: fonts, colours by role, and shapes. */
export interface OutsideViews {
  FONT_MAPPING: Record<string, string>
  PALETTE_GROUPS: Record<string, Roles>
  PALETTE_STYLES: { opacities: Record<string, number>, borderRadius: Record<string, number> }
}

const KINDS = ['Primary', 'PrimaryDanger', 'Secondary', 'SecondaryDanger']
const STATES = ['', 'Hover', 'Active', 'Disabled']

function buttonColor(kind: string, state: string): Color {
  if (state === 'Disabled') return 'disabledColor'
  if (kind.endsWith('Danger')) return 'red'
  return state === 'Hover' ? 'accentBase' : state === 'Active' ? 'primaryActive' : 'primaryBase'
}

function buttonColors(): Roles {
  const roles: Roles = {}
  for (const kind of KINDS) for (const size of ['', 'Sm']) for (const state of STATES) {
    const name = `btn${kind}${size}${state}`
    const color = buttonColor(kind, state)
    const isFilled = kind.startsWith('Primary')
    roles[name] = roles[`${name}Border`] = color
    roles[`${name}Bg`] = isFilled ? color : 'white'
    roles[`${name}Text`] = state === 'Disabled' ? 'gray2' : isFilled ? 'white' : color
  }
  return roles
}

function alertColors(): Roles {
  const kinds: Record<string, [line: Color, ground: Color]> = {
    Danger: ['red', 'redLg'], Warning: ['orange', 'yellowLg'], Success: ['green', 'greenLg'],
    Info: ['primaryBase', 'primaryLight'], Error: ['red', 'redLg'],
  }
  return Object.fromEntries(Object.entries(kinds).flatMap(([kind, [line, ground]]): [string, Color][] => [
    [`alert${kind}Border`, line], [`alert${kind}BgColor`, ground], [`alert${kind}CrossIconColor`, 'blackish'],
    [`alert${kind}TextColor`, 'blackish'], [`alert${kind}LinkColor`, 'primaryBase'],
  ]))
}

const FACES = [
  'black-italic', 'black', 'bold-italic', 'bold', 'hairline', 'light-italic', 'light', 'regular-italic', 'regular',
]

export const outsideViews: OutsideViews = {
  // One variable font has every weight and the slanted forms.
  FONT_MAPPING: Object.fromEntries(FACES.map((face) => [face, 'Atkinson Hyperlegible Next Variable'])),
  PALETTE_GROUPS: {
    buttonColors: buttonColors(),
    alertColors: alertColors(),
    modalColors: { closeButtonColor: 'blackish', closeButtonBgColor: 'white', modalHeadingColor: 'blackish' },
    toggleColors: {
      leftLabelColor: 'blackish', bottomLabelColor: 'gray2', trackDefaultColor: 'gray3', trackCheckedColor: 'primaryBase',
      thumbDefaultColor: 'white', thumbCheckedColor: 'white', disabledColor: 'disabledColor', focusVisibleColor: 'active',
    },
    bannerColors: { bannerBackgroundColor: 'primaryLight', imageBackgroundColor: 'primaryBaseLg', bannerTitleColor: 'blackish' },
    floatingInput: {
      textColor: 'blackish', backgroundColor: 'white', backgroundColorDisabled: 'gray7', labelColor: 'gray2',
      labelFocusedColor: 'primaryBase', labelColorDisabled: 'gray2', textColorDisabled: 'gray2', errorText: 'red',
      errorLabel: 'red', errorBg: 'redLg', focusedBorderColor: 'active', endIcon: 'blackish', endIconError: 'red',
      standardBottomBorder: 'gray3', standardBottomBorderError: 'red',
    },
    cardColors: { headerBgColor: 'primaryLight', headerColor: 'blackish', cardBgColor: 'white', borderColor: 'gray6' },
    stepperColor: { dotsColor: 'primaryBase', backgroundColor: 'gray6', textColor: 'blackish' },
    heartLoader: { textColor: 'blackish' },
    tableColors: {
      headerBackground: 'gray7', headerTextColor: 'blackish', bodyBackground: 'white', bodyTextColor: 'blackish',
      footerBackground: 'gray7', footerTextColor: 'blackish',
    },
    radioButton: {
      borderColor: 'gray3', hoverBorderColor: 'accentBase', borderFocused: 'active', checked: 'primaryBase',
      unchecked: 'white', labelColor: 'blackish', questionColor: 'blackish', error: 'red', errorBG: 'redLg',
    },
  },
  PALETTE_STYLES: {
    opacities: {
      btnPrimary: 1, btnPrimaryHover: 1, btnPrimaryActive: 1, btnPrimaryDisabled: 1,
      btnSecondary: 1, btnSecondaryHover: 1, btnSecondaryActive: 1, btnSecondaryDisabled: 1,
    },
    borderRadius: { borderRadius: 14, ctaButtonBorderRadius: 999, alertBorderRadius: 14, modalRadius: 24 },
  },
}
