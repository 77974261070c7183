/*
 * Loading this module adds the helpers of all these topics to the existing `commonUtils` object.
 * Code that calls them there has to run after this import.
 */
import { commonUtils } from '.'
import { checkForReferrer } from './analytics/checkForReferrer'
import { applyError, applyFunction } from './apply'
import * as care from './care'
import * as content from './content'
import * as dates from './dates'
import * as device from './device'
import * as dialogs from './dialogs'
import { sanitizeInput } from './errors/sanitizeInput'
import { sanitizeObject } from './errors/sanitizeObject'
import * as files from './files'
import * as member from './member'
import * as navigation from './navigation'
import * as text from './text'
import { getFromStateTitle } from './titles/getFromStateTitle'

/** The helpers that sign-in doesn't need, by topic. */
export const later = {
  ...care, ...content, ...dates, ...device, ...dialogs, ...files, ...member, ...navigation, ...text,
  applyError, applyFunction, checkForReferrer, getFromStateTitle, sanitizeInput, sanitizeObject,
}
// Changes the object in place, so references taken earlier get the helpers too.
Object.assign(commonUtils, later)
