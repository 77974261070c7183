import { Orvia } from '../orvia'

export interface ReportContext { extras?: Record<string, unknown>, level?: string, tags?: Record<string, string> }

export class ErrorReporting {
  /** Keeps the reported member in step with sign-in and sign-out. */
  watchMember() {}
  report(_error: unknown, _context: ReportContext = {}) {}
}

declare module '../orvia' {
  interface Services { errorReporting: ErrorReporting }
}
Orvia.service('errorReporting', () => new ErrorReporting())
