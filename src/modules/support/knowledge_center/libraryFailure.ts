import { OV_CONSTANTS } from '@/core/constants'
import type { ApiError } from '@/core/rest/client'
import { translateMarkup } from '@/core/texts/markup'

/** Words a failed request for articles. `refused` is the screen's text for a 400. */
export const libraryFailure = (refused: string) => (error: unknown) => translateMarkup(
  (error as ApiError | undefined)?.status === OV_CONSTANTS.settings.BAD_REQUEST
    ? refused : 'An error occurred while logging in. Please contact us at [[email]]')
