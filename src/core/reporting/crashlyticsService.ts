/*
 * Passes the member's id, name and email to the phone's crash reports, once the device is ready
 * and only if collection is enabled there.
 */
import { Orvia } from '../orvia'
import type { Services } from '../orvia'

interface CrashReportUser { username?: string, first_name?: string, last_name?: string, email?: string }

export class CrashlyticsService {
  constructor(private services: Services) {}

  /** Names the member in crash reports, unless these are turned off on the phone. */
  async setUserDetails({ username, first_name, last_name, email }: CrashReportUser) {
    const { crashReports } = await this.services.deviceService.ready
    if (!await crashReports.isCollectionEnabled()) return
    crashReports.setUserId(username ?? '')
    // Empty parts are dropped before joining: with only the last name "Lee", the value is "Lee",
    // without a leading space.
    crashReports.setCustomKey('Name', [first_name, last_name].filter(Boolean).join(' '))
    // A missing email is sent as empty text, which overwrites an earlier value.
    crashReports.setCustomKey('Email', email ?? '')
  }
}

declare module '../orvia' {
  interface Services { crashlyticsService: CrashlyticsService }
}
Orvia.service('crashlyticsService', (services) => new CrashlyticsService(services))
