export interface PricedMedicine {
  name: string
  generic_name?: string | null
  chip_name?: string
  chip_color?: string
  is_generic?: boolean
  dosage?: string | null
  /** In days. */
  supply?: number | null
  imageUrl?: string | null
  price?: number | null
  ndc?: string | null
  manufacturer?: string | null
}
