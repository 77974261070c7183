/*
 * Registers the values that screens share as the service `orviaValues`, with `startingValues` as
 * its factory.
 */
import { Orvia } from '../orvia'

/** Values that screens share and change. The file that fills one declares its type. */
export interface OrviaValues {
  isCorwenCompany: boolean
  isNullState: boolean
  isMobileView: boolean
  pendingLabConnections: unknown[]
  labsOptions: unknown[]
  hasAuthorizations: unknown[]
  originalResults?: unknown
}

/**
 * Being a function, it makes new arrays on each call. A required field added to `OrviaValues`
 * anywhere needs its start here.
 */
export const startingValues = (): OrviaValues => ({
  isCorwenCompany: false, isNullState: false, isMobileView: false,
  testResults: [], additionalResults: [], pendingResults: [], pendingLabConnections: [], labsOptions: [], hasAuthorizations: [],
  testTypes: [], panelResults: [], labConnections: {}, originalResults: undefined, prescriptionChoices: undefined,
})

/**
 * Adds the service to the type of `Orvia`'s services.
 */
declare module '../orvia' {
  interface Services { orviaValues: OrviaValues }
}
Orvia.service('orviaValues', startingValues)
