import { startingValues } from '@/core/constants/orvia_values'
import { Orvia } from '@/core/orvia'
import { forgetWithMember } from '@/core/storage/forgetWithMember'

/** Forgets the labs of a member, so that nobody else gets to see them. */
export function deleteOrviavalues() {
  const { orviaValues } = Orvia.services
  const { isMobileView, prescriptionChoices } = orviaValues
  Object.assign(orviaValues, startingValues(), { isMobileView, prescriptionChoices })
}
forgetWithMember({ forget: deleteOrviavalues })
