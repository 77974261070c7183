/*
 * Names the events that report on portal pages and passes them on to the app-wide broadcast, with
 * a debug line for each. The service keeps no state of its own: the debug switch lives in
 * `myChartTileService`, and the debug members forward to it. The type declarations tie each event
 * name to the arguments that it carries.
 */
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'

/** Reports how far a page of the patient portal has loaded. */
export class MyChartTileEventService {
  constructor(private services: Services) {}
  /**
   * Without a type annotation, a `readonly` field keeps the literal type of its string, so it can
   * stand for a key of `AppEvents`. Annotating it as `string` would lose that.
   */
  readonly SESSION_RESET_PERFORMED = 'myChartEvent::SessionResetPerformed'
  readonly SET_SSO_TOKEN = 'myChartEvent::SetSSOToken'
  readonly SET_RELATIONSHIP_ID_TOKEN = 'myChartEvent::SetRelationshipIdToken'
  readonly SET_DATA_TILE_URL = 'myChartEvent::SetDataTileUrl'
  readonly SET_SESSION_RESET_URL = 'myChartEvent::SetSessionResetUrl'
  readonly LOAD_NEW_TILE = 'myChartEvent::LoadNewTile'
  readonly TILE_IN_VIEW = 'myChartEvent::TileInView'
  readonly TILE_CONFIGURATION_ERROR = 'myChartEvent::tileConfigurationError'
  // For views from outside packages; nothing here sends these.
  readonly SET_SSO_COOKIES = 'myChartEvent::SetSSOCookies'
  readonly TOGGLE_BACK_BUTTON_VISIBILITY = 'myChartEvent::toggleBackButtonVisibility'
  readonly RELOAD_CURRENT_TILE = 'myChartEvent::reloadCurrentTile'

  /**
   * The other service is looked up at each call and not in the constructor, so it needn't exist
   * when this one is created.
   */
  debug = (message: string, data?: unknown) => this.services.myChartTileService.debug(message, data)
  isDebugEnabled = () => this.services.myChartTileService.isDebugEnabled()
  setDebugEnabled = (isEnabled: boolean) => this.services.myChartTileService.setDebugEnabled(isEnabled)

  /**
   * Has the signature of `Orvia.broadcast`, so it takes the same names and arguments as a direct
   * call.
   */
  notifyOf: typeof Orvia.broadcast = (name, ...data) => {
    // Log the event without its data, which may be the member's token.
    this.debug(`[MyChart] Event: ${name}`)
    Orvia.broadcast(name, ...data)
  }
}

declare module '@/core/orvia' {
  // Merges with the app's other events. The keys repeat the string values of the fields above, so
  // a changed value must change in both places.
  interface AppEvents {
    'myChartEvent::SessionResetPerformed': [isDone: boolean]
    'myChartEvent::SetSSOToken': [token: string]
    'myChartEvent::SetRelationshipIdToken': [id: string]
    'myChartEvent::SetDataTileUrl': [address: string]
    'myChartEvent::SetSessionResetUrl': [address: string]
    'myChartEvent::LoadNewTile': [mode: string]
    'myChartEvent::TileInView': [isInView: boolean]
    'myChartEvent::tileConfigurationError': [message: string]
    'myChartEvent::SetSSOCookies': []
    'myChartEvent::toggleBackButtonVisibility': []
    'myChartEvent::reloadCurrentTile': []
  }
  interface Services { myChartTileEventService: MyChartTileEventService }
}
Orvia.service('myChartTileEventService', (services) => new MyChartTileEventService(services))
