import { basics } from './basics'
import { stateSets } from './state_sets'
import { server } from './server'
import { numbers } from './numbers'
import { formats } from './formats'
import { storageKeys } from './storage_keys'
import { editions } from './editions'
import { links } from './links'
import { languages } from './languages'
import { texts } from './texts'
import { analytics } from './analytics'
import { platform } from './platform'
import { accounts } from './accounts'
import { kinfold } from './kinfold'
import { records } from './records'
import { connections } from './connections'
import { providers } from './providers'
import { appointments } from './appointments'
import { medications } from './medications'
import { insurance } from './insurance'
import { journeys } from './journeys'
import { support } from './support'
import { bottomTabs } from './bottom_tabs'
import { endpoints } from './endpoints'
import { externalEndPoints } from './external_links'
import { images } from './images'
import { APP_ROUTES, ROUTE_STATES } from './route_names'
import { templateUrls, uiStaticsTemplateUrls } from './templates'

/** The one record of constants. It is read-only but for the lists of `BOTTOM_TABS_LIST`, which editions replace. */
export const OV_CONSTANTS = {
  ...basics,
  images,
  templateUrls,
  APIUrls: { endpoints, externalEndPoints },
  ROUTE_STATES,
  APP_ROUTES,
  ui_statics: { templateUrls: uiStaticsTemplateUrls },
  BOTTOM_TABS_LIST: bottomTabs,
  ...stateSets,
  ...server,
  ...numbers,
  ...formats,
  ...storageKeys,
  ...editions,
  ...links,
  ...languages,
  ...texts,
  ...analytics,
  ...platform,
  ...accounts,
  ...kinfold,
  ...records,
  ...connections,
  ...providers,
  ...appointments,
  ...medications,
  ...insurance,
  ...journeys,
  ...support,
}
