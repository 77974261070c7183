import { translate } from '@/core/texts/texts'
import { toTitleCase } from '@/shared/filters/toTitleCase'
import type { HealthDataSource } from '../connected_health/wellness'

export const dataTypes = ({ source: { wellness_types } }: HealthDataSource) => (wellness_types ?? [])
  // Names in capitals, such as "BMI", stay as they are.
  .map((type) => translate(type === type.toUpperCase() ? type : toTitleCase(type.replaceAll('-', ' ')))).join(', ')
