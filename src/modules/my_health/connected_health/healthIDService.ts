import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { LabPanel, LabPortalChoice } from '../labs/lab'
import { WellnessCalls } from './wellnessCalls'

const { APIUrls: { endpoints } } = OV_CONSTANTS

/** Where wellness data comes from, and the lists of labs. */
export class HealthIDService extends WellnessCalls {
  /** `id` is that of a `WellnessDeviceEntry`. */
  updateWellnessDeviceDataType = (id: number, body: { import_data: boolean, primary: boolean }) =>
    this.one(endpoints.update_wellness_device_data_type, id).patch(body)
  /** Sets whether to import a source's data, for all kinds at once. */
  updateWellnessDevice = (sourceId: number, body: { import_data: boolean }) =>
    this.one(endpoints.update_wellness_device, sourceId).post(body)
  /** Sets which kinds of data the member enters by hand. */
  wellnessDevicesUpdate = (body: { connected_wellness: { wellness_type: string, connected: boolean }[] }) =>
    this.one(endpoints.update_wellness_devices).post(body)

  getLabListDropDown = (query?: { image: string }) => this.part(endpoints.labs_list).get<LabPortalChoice[]>(query)
  getLabPanels = () => this.part(endpoints.lab_panels).get<LabPanel[]>()
}

declare module '@/core/orvia' {
  interface Services { healthIDService: HealthIDService }
}
Orvia.service('healthIDService', (services) => new HealthIDService(services))
