import type { OV_CONSTANTS } from '@/core/constants'
import type { LineGraphPoint } from '@/shared/graphs/series'

type Metric = (typeof OV_CONSTANTS)['CONNECTED_HEALTH']['DATA_METRICS'][number]
/** A kind of wellness data, as the app's addresses name it. */
export type WellnessView = Metric[0]
/** A kind's name in the paths of the API. */
export type WellnessPath = Lowercase<Metric[1]['keyInFitnessData']>

/** One kind of wellness data today. A value that wasn't measured today is null. */
export interface WellnessSummary {
  /** A value of `WELLNESS_DEVICES_ID_MAP`. */
  wellness_type: number
  last_sync: string | null
  /** Whether one of the kind's sources is the primary one. */
  primary_source: boolean
  source_member_created_at: string | null
  /** There are readings, though maybe none from today. */
  wellness_data_exists: boolean
  steps_today?: number | null
  calories_burned?: number | null
  /** In minutes. */
  sleep?: number | null
  /** In pounds. */
  weight?: number | null
  fitness?: number | null
  /** The BMI. */
  value?: number | null
  body_fat?: number | null
  /** In millimetres. */
  height?: number | null
  blood_oxygen?: number | null
  systolic?: number | null
  diastolic?: number | null
  heart_rate?: number | null
  /** Sensors at their limit send "LOW" or "HIGH". */
  blood_glucose?: number | string | null
  water_consumption_today?: number | null
  /** In degrees Fahrenheit. */
  temperature?: number | null
}
export interface WellnessOverview {
  /** By the server's name of the kind, such as "Blood-Pressure". */
  data: Partial<Record<string, WellnessSummary>>
  source_count: number
  /** The member has said that they have no device. */
  has_no_connected_source: boolean
}

/** Days are local ones, as `ISO_DATE_FORMAT` writes them. */
export interface WellnessPeriod { from_date?: string, to_date?: string, timezone_offset: string }
export interface WellnessDetail {
  /** Holds a single series, under its name. */
  graph: Record<string, LineGraphPoint[]>
  has_historical_values: boolean
  /** The healthy range. */
  range?: { min: number, max: number } | null
  from_date: string
  to_date: string
  visible_on_health_id: boolean
  wellness_type_id: number
  today_value: number | string | null
  avg_value: number | string | null
  unit?: string
  /** The latest temperature. */
  highlighted_value?: { value: number, datetime: string } | null
}
export interface WellnessReading { value: number | string, unit: string, timestamp: string }

/** What a member enters by hand. Times are in UTC. */
export type WellnessDataPoint =
  | {
    activity_type: number
    start_time: string
    end_time: string
    /** JSON with the `timezone_offset_minutes`. */
    hapi_data: string
    calories?: number
    steps?: number
    distance?: number
    unit?: number
  }
  | {
    main_sleep: boolean
    time_to_fall_asleep: number
    time_after_wakeup: number
    time_asleep: number
    time_awake: number
    start_time: string
  }
  | { systolic: number, diastolic: number, heart_rate_value?: number, timestamp: string }
  | { value: number, timestamp: string }

/** One source of one kind of data. */
export interface WellnessDeviceEntry {
  /** Id of the source for this kind of data alone. */
  id: number
  source_name: string
  /** Members see this source's values. Like the other flags it may be missing. */
  primary?: boolean | null
  import_data?: boolean | null
  is_single_data_type_source?: boolean | null
}
/** By a value of `WELLNESS_DEVICE_DATA_TYPES`. */
export type WellnessSources = Partial<Record<string, WellnessDeviceEntry[]>>

/** A device, app or portal that members have connected. */
export interface HealthDataSource {
  id: number
  /** False when the source needs another sign-in. */
  connected: boolean
  source: {
    name: string
    large_image?: string
    wellness_types?: string[]
    is_deletion_allowed?: boolean
    /** A value of `OV_CONSTANTS.source`. */
    source: string
  }
}
