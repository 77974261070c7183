// Defaults of the flags. A list holds all possible values, the default first.

export const NAMESPACE = 'member-desktop'

/** Read before sign-in. */
const guestFlags = {
  guestAccessToTop: false,
  guestRouteEnabled: false,
}

/** Read at sign-in. */
export const memberFlags = {
  heroCarouselAutoplay: [0, 4000],
  heroCarouselVersion: ['control', 'react'],
  mfeReferralPage: false,
  marketplaceFrontdoor: false,
  useProviderSearchService: false,
  useEOBMfe: true,
  providerSearchServiceDetails: false,
  noopExperiment: false,
  useDivurodarez: false,
  useSchedulingMfe: false,
  allowConversionTracking: false,
  telehealthExperiment: false,
  useFHIRHealthData: false,
  useNPSService: false,
  mrcABTesting: false,
  disableForAmbrell: true,
  simulateGqlError: [
    'NONE', 'SyntaxError', 'ValidationError', 'UserInputError', 'AuthenticationError', 'ForbiddenError', 'UnknownError',
    'NetworkError',
  ],
  newMedicineFlow: false,
  newInsuranceFlow: false,
}

export const flags = { ...memberFlags, ...guestFlags }
export type FlagName = keyof typeof flags
export type FlagValue = boolean | number | string | null
/** The last value of each flag; null if the flag service had none. */
export type FetchedFlags = {
  [Name in FlagName]?: ((typeof flags)[Name] extends (infer Value)[] ? Value : boolean) | null
}
