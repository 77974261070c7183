import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'
import { sameSession } from '@/core/storage/sameSession'
import type { HealthDataSource } from './wellness'

/** The kinds of Apple Health data, by the name under which each is uploaded. */
export const HEALTH_KIT: Record<string, { type: string, unit?: string, byDay?: true }> = {
  'Weight': { type: 'HKQuantityTypeIdentifierBodyMass', unit: 'lb' },
  'Heart-Rate': { type: 'HKQuantityTypeIdentifierHeartRate', unit: 'count/s', byDay: true },
  'BMI': { type: 'HKQuantityTypeIdentifierBodyMassIndex' },
  'Height': { type: 'HKQuantityTypeIdentifierHeight', unit: 'mm' },
  'Blood-Glucose': { type: 'HKQuantityTypeIdentifierBloodGlucose', unit: 'mg/dL' },
  'Body-Temperature': { type: 'HKQuantityTypeIdentifierBodyTemperature', unit: 'degF' },
  'Steps': { type: 'HKQuantityTypeIdentifierStepCount', byDay: true },
  'Sleep': { type: 'HKCategoryTypeIdentifierSleepAnalysis' },
  'Blood-Pressure-Diastolic': { type: 'HKQuantityTypeIdentifierBloodPressureDiastolic', unit: 'mmHg' },
  'Blood-Pressure-Systolic': { type: 'HKQuantityTypeIdentifierBloodPressureSystolic', unit: 'mmHg' },
  'Calories': { type: 'HKQuantityTypeIdentifierActiveEnergyBurned', unit: 'kcal', byDay: true },
}
const types = Object.values(HEALTH_KIT).map(({ type }) => type)
const UNABLE = 'Unable to sync apple health data at this time.'

/** Apple Health on an iPhone: the member's permission, and the upload of their data. */
export class IOSHealthService {
  constructor(private services: Services) {}
  readonly permissionValues = { UNDETERMINED: 'undetermined', DENIED: 'denied', AUTHORIZED: 'authorized' } as const
  #sync?: object
  #isInitialSync = false

  isAppleDevice = () => !!window.OrviaShell?.device?.model?.includes('iPhone')
  getSyncStatusAppleHealth = () => !!this.#sync
  /** Whether the app has requested access since it was started. */
  isInitialSync = () => this.#isInitialSync
  #healthData = async () => (await this.services.deviceService.ready).healthData

  async permissionStatusAppleHealth(): Promise<Record<string, string>> {
    const healthData = await this.#healthData()
    return Object.fromEntries(await Promise.all(Object.entries(HEALTH_KIT).map(async ([name, { type }]) =>
      [name, await healthData?.checkAuthStatus(type).catch(String) ?? ''] as const)))
  }
  #isAllowed = (status: Record<string, string>) => Object.values(status).includes(this.permissionValues.AUTHORIZED)

  /** Rejects when the member allows nothing. */
  async requestPermissionsAppleHealth() {
    this.#isInitialSync = true
    const healthData = await this.#healthData()
    await healthData?.requestAuthorization({ readTypes: types, writeTypes: types }).catch(() => {})
    const status = await this.permissionStatusAppleHealth()
    if (!this.#isAllowed(status)) throw status
    return status
  }

  checkAppleDevice = (sources?: HealthDataSource[] | null) =>
    !!sources?.some((one) => one?.source?.name === OV_CONSTANTS.APPLE_DEVICE_NAME)

  /** Uploads new data if this member has connected Apple Health. Callers don't wait for it. */
  async updateAppleHealthData() {
    if (!this.isAppleDevice()) return UNABLE
    const { appStorage, dodirUPIService, nativeStorageService } = this.services
    const goesOn = sameSession()
    try {
      // The phone only has its owner's data, so helpers upload none.
      if (!appStorage.get<UserInfo>('user_info')?.is_original_user) return
      await nativeStorageService.isUserSyncing()
      if (!this.#isAllowed(await this.permissionStatusAppleHealth())) return UNABLE
      const { alternative_sources, connected_sources, dynosense_sources } = await dodirUPIService.getDodirUPISources()
      if (!goesOn()) return
      if ([connected_sources, dynosense_sources, alternative_sources].some(this.checkAppleDevice)) {
        return await this.startDataSyncAppleHealth()
      }
      await nativeStorageService.removeAppleHealthPermissionUser()
    } catch { /* The next visit tries again. */ }
  }

  /** Never rejects. Resolves with the outcome, or `{}` if the upload broke off. */
  async startDataSyncAppleHealth(): Promise<string | object> {
    if (this.#sync) return 'Sync already in Progress'
    const sync = this.#sync = {}
    try {
      const { uploadAppleHealth } = await import('./uploadAppleHealth')
      return await uploadAppleHealth((await this.#healthData())!, () => this.#sync === sync)
    } catch {
      return {}
    } finally {
      if (this.#sync === sync) this.#sync = undefined
    }
  }

  /** Stops the upload, so that the next one may begin. */
  stopSync() { this.#sync = undefined }
}

declare module '@/core/orvia' {
  interface Services { iOSHealthService: IOSHealthService }
}
Orvia.service('iOSHealthService', (services) => new IOSHealthService(services))
// Stop the upload when the session ends. Without answers it would count as running forever.
forgetWithMember({ forget: () => Orvia.services.iOSHealthService.stopSync() })
