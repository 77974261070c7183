import { Orvia } from './orvia'

/** How the dialog that connects patient portals signs in, and whom it tells what happens. */
interface MfConnectData {
  customerUuid: string
  userUuid: string
  accessToken: string
  url: string
  apiKey: string
  onEvent(name: string, payload: { connection?: { portal: { id: number | string } } }): void
}

/** What others use of areas that a build may lack. */
interface AreaServices {
  MfConnect: {
    /** Names of what happens in its dialog. */
    USER_EVENTS: Record<'ON_CREATE_CONNECTION' | 'ON_DONE_MAKING_CONNECTIONS' | 'ON_CLOSE_DIALOG', string>
    launch(data: MfConnectData): void
  }
  iOSHealthService: { updateAppleHealthData(): void }
}

export const areaService = <Name extends keyof AreaServices>(name: Name): AreaServices[Name] | undefined =>
  name in Orvia.services ? (Orvia.services as unknown as AreaServices)[name] : undefined
