/*
 * Builds `OV_CONSTANTS` out of the tables of the neighbouring files. `join` changes the object
 * from `first.ts` itself, so code that imports that one directly sees the additions once this
 * module has run. Among the spread tables a later one replaces an equal top-level name entirely;
 * only names that `first` already has are merged.
 */
import { OV_CONSTANTS as first } from './first'
import { analytics } from './analytics'
import { appointments } from './appointments'
import { basics } from './basics'
import { bottomTabs } from './bottom_tabs'
import { connections } from './connections'
import { endpoints } from './endpoints'
import { externalEndPoints } from './external_links'
import { formats } from './formats'
import { images } from './images'
import { insurance } from './insurance'
import { journeys } from './journeys'
import { kinfold } from './kinfold'
import { languages } from './languages'
import { links } from './links'
import { medications } from './medications'
import { numbers } from './numbers'
import { pageTitles } from './page_titles'
import { platform } from './platform'
import { providers } from './providers'
import { records } from './records'
import { APP_ROUTES, ROUTE_STATES } from './route_names'
import { support } from './support'
import { templateUrls, uiStaticsTemplateUrls } from './templates'
import { texts } from './texts'

/** Merges `rest` into `first`, nested tables included. */
function join<First extends object, Rest extends object>(first: First, rest: Rest) {
  for (const [key, value] of Object.entries(rest) as [keyof First, never][]) {
    const own = first[key]
    // Arrays are merged by index: `[1, 2, 3]` joined with `[9]` gives `[9, 2, 3]`. A table that
    // `first` lacks is taken over as the same object, not a copy, so later changes to it show here
    // too.
    if (typeof own === 'object') join(own!, value)
    else first[key] = value
  }
  return first as First & Rest
}

/**
 * All constants: importing this file adds the others to those of `first.ts`.
 * Read-only, except for the lists of `BOTTOM_TABS_LIST`, which editions replace.
 */
export const OV_CONSTANTS = join(first, {
  ...basics,
  images,
  templateUrls,
  APIUrls: { endpoints, externalEndPoints },
  ROUTE_STATES,
  APP_ROUTES,
  PAGE_TITLES: pageTitles,
  ui_statics: { templateUrls: uiStaticsTemplateUrls },
  BOTTOM_TABS_LIST: bottomTabs,
  ...numbers,
  ...formats,
  ...links,
  ...languages,
  ...texts,
  ...analytics,
  ...platform,
  ...kinfold,
  ...records,
  ...connections,
  ...providers,
  ...appointments,
  ...medications,
  ...insurance,
  ...journeys,
  ...support,
})
