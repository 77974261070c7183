import { OV_CONSTANTS } from '@/core/constants'
import type { Services } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import type { Choice } from '@/shared/records/choice'
import type { LabResult } from '../labs/lab'
import type {
  WellnessDataPoint, WellnessDetail, WellnessOverview, WellnessPeriod, WellnessReading, WellnessSources,
} from './wellness'

const { APIUrls: { endpoints } } = OV_CONSTANTS

/** Calls that `MyHealthService` and `HealthIDService` share. */
export class WellnessCalls {
  constructor(protected services: Services) {}
  protected one = (path: string, ...more: (string | number)[]) => this.services.Divurodarez.one(path, ...more)
  /** Callers show failures themselves. */
  protected part = (path: string, ...more: (string | number)[]) => this.one(path, ...more).inBackground()

  getHealthDetails = (query: { timezone_offset: string }) => this.part(endpoints.health_id.base).get<WellnessOverview>(query)
  getWellnessDevices = (query?: { source_member_id: number, get_single_data_type_source_flag: true }) =>
    this.part(endpoints.wellness_sources).get<WellnessSources>(query)
  setPrimaryDevice = (sourceId: number) => this.one(endpoints.set_primary_source, sourceId).put()
  /** `type` as the path names it, such as "blood-pressure". */
  getAllData = (type: string) => this.part(endpoints.health_id.base, type, endpoints.health_id.all).get<WellnessReading[]>()
  addDataPoint = (type: string, point: WellnessDataPoint) =>
    this.one(endpoints.health_id.base, type, endpoints.health_id.add).post(point)
  toggleHealthIdVisibility = (wellness_type: number) =>
    this.one(endpoints.toggle_health_id_visibility).post({ wellness_type })
  getActivityTypeChoices = () => this.part(endpoints.activity_type_choices).get<Choice[]>()

  #detail = (path: string) => (query: WellnessPeriod) => this.part(path).get<WellnessDetail>(query)
  getStepsDetail = this.#detail(endpoints.steps_detail)
  getWeightDetail = this.#detail(endpoints.weight_detail)
  getBloodPressureDetail = this.#detail(endpoints.blood_pressure_detail)
  getBloodOxygenDetail = this.#detail(endpoints.blood_oxygen_detail)
  getBloodGlucoseDetail = this.#detail(endpoints.blood_glucose_detail)
  getWaterConsumptionDetail = this.#detail(endpoints.water_consumption_detail)
  getCaloriesDetail = this.#detail(endpoints.calories_detail)
  getSleepDetail = this.#detail(endpoints.sleep_detail)
  getFitnessDetail = this.#detail(endpoints.fitness_detail)
  getHeightDetail = this.#detail(endpoints.height_detail)
  getBMIDetail = this.#detail(endpoints.bmi_detail)
  getBodyFatDetail = this.#detail(endpoints.body_fat_detail)
  getHeartRateDetail = this.#detail(endpoints.heart_rate_detail)
  getTemperatureDetail = this.#detail(endpoints.temperature_detail)

  getLabTestsDetail = (query?: object) => this.part(endpoints.labs).get<LabResult>(query)
  getLabTestTypeChoices = () => this.part(endpoints.labs_test_type_choices).get<Choice[]>()
  getMedicalHistoryCategoryChoices = () =>
    this.part(endpoints.medical_history_category_choices).get<Choice[]>().then(recordsOf)
}
