import type { PrescriptionChoice } from '@/modules/medications_pharmacies/medicineRecords'
import type { Choice } from '@/modules/my_health/choice'
import type { LabConnectionState, LabListItem, LabPanelItem } from '@/modules/my_health/labs/labList'
import { Orvia } from '../orvia'

/** Values that screens share and change. */
export const startingValues = () => ({
  isCorwenCompany: false,
  isNullState: false,
  isMobileView: false,
  testResults: [] as LabListItem[],
  additionalResults: [] as LabListItem[],
  pendingResults: [] as LabListItem[],
  pendingLabConnections: [] as unknown[],
  labsOptions: [] as unknown[],
  hasAuthorizations: [] as unknown[],
  testTypes: [] as Choice[],
  panelResults: [] as LabPanelItem[],
  labConnections: {} as Partial<LabConnectionState>,
  originalResults: undefined as unknown,
  /** By medicine category. */
  prescriptionChoices: undefined as Record<string, { timestamp: number, choices: PrescriptionChoice[] }> | undefined,
})

declare module '../orvia' {
  interface Services { orviaValues: ReturnType<typeof startingValues> }
}
Orvia.service('orviaValues', startingValues)
