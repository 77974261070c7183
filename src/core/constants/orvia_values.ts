import type { PrescriptionChoice } from '@/modules/medications_pharmacies/medicineRecords'
import { Orvia } from '../orvia'

/** Values that screens share and change. */
export const startingValues = () => ({
  isCorwenCompany: false,
  isNullState: false,
  isMobileView: false,
  testResults: [] as unknown[],
  additionalResults: [] as unknown[],
  pendingResults: [] as unknown[],
  pendingLabConnections: [] as unknown[],
  labsOptions: [] as unknown[],
  hasAuthorizations: [] as unknown[],
  testTypes: [] as unknown[],
  panelResults: [] as unknown[],
  labConnections: {} as Record<string, unknown>,
  originalResults: undefined as unknown,
  /** By medicine category. */
  prescriptionChoices: undefined as Record<string, { timestamp: number, choices: PrescriptionChoice[] }> | undefined,
})

declare module '../orvia' {
  interface Services { orviaValues: ReturnType<typeof startingValues> }
}
Orvia.service('orviaValues', startingValues)
