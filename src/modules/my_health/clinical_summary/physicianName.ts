import type { RecordPhysician } from './clinicalSummary'

/** The name on record, or as the member typed it. */
export function physicianName(physician: RecordPhysician | string | null | undefined): string | undefined {
  if (!physician || typeof physician === 'string') return physician || undefined
  const { non_user, user } = physician
  return non_user?.physician_name
    || [user?.name_prefix, user?.first_name, user?.last_name].filter(Boolean).join(' ') || undefined
}
