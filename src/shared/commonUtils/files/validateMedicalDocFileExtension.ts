/*
 * Judges a document by its name alone, whose extension may be in capitals.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { extensionOf } from './extensionOf'

export const validateMedicalDocFileExtension = (fileName: string) =>
  OV_CONSTANTS.ALLOWED_FILES_EXT.includes(extensionOf(fileName))
