import { commonUtils } from '.'
import * as care from './care'
import * as content from './content'
import * as dates from './dates'
import * as dialogs from './dialogs/later'
import * as files from './files'
import * as text from './text'

/** What nobody needs before sign-in: dates, files, care, the wording of texts, and the dialogs of single areas. */
export const later = { ...care, ...content, ...dates, ...dialogs, ...files, ...text }
Object.assign(commonUtils, later)
