export interface LabTestResult {
  result_date: string
  /** Missing until the laboratory has reported it. */
  value: string | number | null
  visited?: boolean
  /** Missing if nobody has judged the value. */
  is_normal?: boolean | null
  ordered_by?: string | null
  organization_name?: string | null
  /** Markup. */
  comments?: string | null
}
export interface LabTest {
  id: number
  name: string
  unit?: string
  most_recent_value: string | number | null
  /** The healthy range. Either end may be missing, or 0. */
  reference_low?: number | string | null
  reference_high?: number | string | null
  /** Ends of the bar and of the graph. */
  graph_low?: number | string | null
  graph_high?: number | string | null
  /** The healthy range in words. */
  graph_range?: string | null
  /** What the test is about, as markup. */
  description?: string | null
  test_results: LabTestResult[]
}
export interface LabResult {
  test_results: LabTest[]
  lab_data: LabTest[]
  additional_results: LabTest[]
  pending_range_results: LabTest[]
  pending_lab_connections: unknown[]
  pending_lab_connections_list: string[]
  is_lab_connected: boolean
  source_data_recieved: boolean
}
/** Tests that were taken together. */
export interface LabPanel { id: number, name: string, result_date: string, status: string, lab_data: LabTest[] }

/** A lab whose portal can be connected. */
export interface LabPortalChoice {
  id: number
  name: string
  image?: string
  /** The member has authorized it before. */
  view_authorization: boolean
}
