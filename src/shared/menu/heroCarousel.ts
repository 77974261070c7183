/*
 * Collects the slides of the dashboard carousel for one viewer, and the COVID-19 card that stands
 * above the side menu. Programs from the dashboard data become slides first; then each offer in a
 * fixed list is asked in turn and answers with a slide or with nothing. Besides its arguments, the
 * code reads feature flags, the theme and the state of the patient portal connection at the time
 * of the call, so the slides have to be built again when one of these changes.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { THEME_CONSTANTS } from '@/core/edition'
import { pathOpens } from '@/core/guard/pathOpens'
import { Orvia } from '@/core/orvia'
import { recordsOf } from '@/core/rest/recordsOf'
import { translate } from '@/core/texts/texts'
import type { Destination } from './destinations'
import type { Viewer } from './menuItem'
import type { MenuSources, VisibleProgram } from './menuSources'
import { reads } from './sectionRights'

/** One slide; without a target it is a picture to look at. */
export interface HeroSlide {
  title?: string
  /** Markup, like `html`. */
  txt?: string
  /**
   * Filled by the featured content alone, from its headline; the other slides use `txt`.
   */
  html?: string
  image?: string
  /** The picture fills the slide, without texts. */
  isPicture?: boolean
  /**
   * Whoever handles the click must tell the four forms apart, the last being a plain string that
   * asks for an action and names no page.
   */
  opens?: Destination | { link: string } | { internalUrl: string } | 'connectPatientPortal'
}

const { images, THEME_NAME } = OV_CONSTANTS
/**
 * A picture of the theme goes before the common one, and a blank entry in the theme falls back as
 * a missing one does.
 */
const picture = (name: 'groupExercise' | 'fluShotExamRoom' | 'covidBanner' | 'myChartBanner') =>
  THEME_CONSTANTS.THEME_URLS[name] || images[name]

/**
 * An external link wins over an internal address. The internal one is used only if it opens for
 * this user; otherwise the slide stays without a target and isn't a dead end to click on.
 */
function targetOf({ internal_redirect_url, link }: VisibleProgram): HeroSlide['opens'] {
  if (link) return { link }
  return internal_redirect_url && pathOpens(internal_redirect_url) ? { internalUrl: internal_redirect_url } : undefined
}

/**
 * Puts the end date in for every placeholder, with or without spaces inside the braces. "Ends {{
 * program_end_date }}" with the date "May 1" becomes "Ends May 1"; without a date the placeholder
 * is simply removed. A missing description stays undefined.
 */
export const programDescription = ({ end_date, program_description }: VisibleProgram) =>
  program_description?.replace(/\{\{\s*program_end_date\s*\}\}/g, end_date ?? '')

function programSlide(program: VisibleProgram, viewer: Viewer): HeroSlide {
  // In the "react" carousel, slides lead to the program's own page instead of the list.
  const isDirect = Orvia.services.$featureFlags.fetchedFeatureFlags.heroCarouselVersion === 'react'
  // The dashboard's own title and description go first. Placeholders are filled only in the
  // fallback description, so a `dashboard_description` is shown as it was written.
  return {
    title: program.dashboard_title || program.program_title, image: program.program_dashboard_image,
    txt: program.dashboard_description || programDescription(program),
    opens: isDirect ? targetOf(program) : reads(viewer, 'journeys') ? { state: 'programs', back: 'here' } : undefined,
  }
}

/**
 * A condition that fails yields `false` or `undefined`, and `heroSlides` drops both, so an offer
 * needs no special value for "nothing".
 */
type Offer = (viewer: Viewer, sources: MenuSources) => HeroSlide | false | undefined

/**
 * Both the client's setting and the feature flag must be on.
 */
const referral: Offer = (_, { features }) =>
  !!features?.referral_program?.referral_program_enabled
  && !!Orvia.services.$featureFlags.fetchedFeatureFlags.mfeReferralPage && {
    title: translate('Share [[client]] With Someone'), txt: translate('Get a reward when you refer friends and family.'),
    image: picture('groupExercise'),
    opens: { state: 'referral', back: 'dashboard', event: 'Dashboard - Hero Carousel - Clicked Referral Program' },
  }

const vaccineTracker: Offer = ({ hasCovidTracker, isVelmont }, { features }) =>
  !isVelmont && hasCovidTracker && !features?.covid_vaccine_tracker?.disable_hero_carousel_tile && {
    title: translate('COVID-19 Vaccine Tracker'),
    txt: translate('All your vaccination details, right at your fingertips'),
    image: picture('fluShotExamRoom'), opens: { state: 'vaccine_tracker' },
  }

/**
 * Makes an offer with a given target, so that the carousel and the side menu can lead to the same
 * page with different return paths and events. A client's link replaces that target.
 */
const covidBy = (way: Destination): Offer => ({ client: { covid_19_external_urls: link }, isVelmont }) => !isVelmont && {
  title: translate('COVID-19'), txt: translate('Resources'), image: picture('covidBanner'), opens: link ? { link } : way,
}
const covid = covidBy({ state: 'covid_resource_category_list' })
/** The COVID-19 card above the side menu. */
export const covidCard = covidBy({
  state: 'covid_resource_category_list', back: 'here', event: 'Go to image card state covid_resource_category_list',
})

/**
 * The connection is asked about last, and so only for Brookhale viewers with the full right to
 * doctors. If there is no long name, the title is put together from the client's name and the
 * portal's; `filter(Boolean)` avoids a leading space when the client has no name.
 */
const patientPortal: Offer = ({ client, isBrookhale, rights }, { features }) =>
  isBrookhale && !!rights.doctors?.all && !Orvia.services.myChartUtils.isMyChartConnected() && {
  title: translate('Connect to  [[brookhaleBannerText]]', {
    brookhaleBannerText: features?.mychart?.mychart_org_name?.long_version
      || [client.display_name, 'MyChart'].filter(Boolean).join(' '),
  }),
  txt: translate('Tap here to connect your account'), image: picture('myChartBanner'), opens: 'connectPatientPortal',
}

/**
 * Needs a picture: content without one gives no slide, nor does a dashboard that is absent.
 */
const featured: Offer = ({ isVelmont }, { dashboard }) => {
  const content = dashboard?.featured_content
  return !isVelmont && !!content?.dashboard_image && {
    title: content.title, html: content.headline, image: content.dashboard_image,
    opens: { state: 'feature_detail', back: 'here' },
  }
}

/**
 * Goes by the theme and not by the viewer, unlike the other Velmont checks here.
 */
const welcome: Offer = () => THEME_CONSTANTS.APP_PORTAL === THEME_NAME.VELMONT && {
  image: images.velmontCovidWelcomeBannerTab, isPicture: true,
}

/**
 * The sequence here is the sequence of the slides after the programs.
 */
const offers: Offer[] = [referral, vaccineTracker, covid, patientPortal, featured, welcome]

/** Programs first, then whatever else is on offer to this member. */
export const heroSlides = (viewer: Viewer, sources: MenuSources): HeroSlide[] => [
  ...recordsOf(sources.dashboard?.dashboard_visible_programs).map((program) => programSlide(program, viewer)),
  ...offers.flatMap((offer) => offer(viewer, sources) || []),
]
