/**
 * Finds the first record whose physician has the id. Ids are compared strictly, so 7 doesn't match
 * "7".
 */
export interface WithPhysician { physician?: { id: number | string, user: { full_name: string } } | null }

export const getDoctorName = (physicianId: number | string, records: WithPhysician[]): string | undefined =>
  records.find(({ physician }) => physician?.id === physicianId)?.physician?.user.full_name
