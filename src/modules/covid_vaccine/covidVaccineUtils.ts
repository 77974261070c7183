import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

/** Clients can switch off the booking of vaccinations, or a step of it. */
export class CovidVaccineUtils {
  constructor(private services: Services) {}

  /** Requests the settings anew. If they can't be read, booking counts as switched off. */
  async isCovidVaccineEnabled(step?: string): Promise<boolean> {
    const { covid_vaccine_scheduling_settings: steps } = await this.services.dynamicSettingsService.refreshClientFeatures()
    return !!steps?.all && (!step || !!steps[step])
  }
}

declare module '@/core/orvia' {
  interface Services { covidVaccineUtils: CovidVaccineUtils }
}
Orvia.service('covidVaccineUtils', (services) => new CovidVaccineUtils(services))
