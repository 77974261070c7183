import { Orvia } from './orvia'

/** What others use of areas that a build may lack. */
interface AreaServices {
  iOSHealthService: { updateAppleHealthData(): void }
}

export const areaService = <Name extends keyof AreaServices>(name: Name): AreaServices[Name] | undefined =>
  name in Orvia.services ? (Orvia.services as unknown as AreaServices)[name] : undefined
