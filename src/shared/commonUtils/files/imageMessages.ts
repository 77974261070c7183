/*
 * Holds the size check and the messages shared by the checks of profile and medicine pictures.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { translateMarkup } from '@/core/texts/markup'
import { translate } from '@/core/texts/texts'

/**
 * Without a limit nothing is too large, and a file of exactly the limit passes.
 */
export const isLargerThan = (file: File, megabytes?: number | null) =>
  file.size > (megabytes ?? Infinity) * OV_CONSTANTS.CONVERSION_UNIT ** 2

export const sizeMessage = (imageSize: number) =>
  translate('Maximum Image of size [[imageSize]] MB is allowed.', { imageSize })

/** For when the size limits couldn't be loaded. */
export const noLimitsMessage = () => translateMarkup(
  'An error occurred while validating image. [[aTag]]Please refresh[[aTagEnd]]. If problem persists, please contact us at [[email]].')
