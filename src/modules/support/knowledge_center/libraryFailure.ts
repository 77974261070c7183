import { OV_CONSTANTS } from '@/core/constants'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'

/** Why articles could not be loaded. `refused` is the screen's own text for a question that the platform doesn't accept. */
export const libraryFailure = (refused: string) => (error: unknown) => translateMarkup(
  (error as ApiError | undefined)?.status === OV_CONSTANTS.settings.BAD_REQUEST
    ? refused : 'An error occurred while logging in. Please contact us at [[email]]')
