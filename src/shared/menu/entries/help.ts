/*
 * Builds three top-level menu entries that don't depend on each other: COVID-19, Navigator and
 * Support. Each builder turns the viewer into a plain object and keeps no state, so it can be
 * called again whenever the viewer changes. Conditions on the client or on rights become
 * `permission` for the whole entry and `hidden` for single sub-entries.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { translate } from '@/core/texts/texts'
import type { MenuItem, Viewer } from '../menuItem'
import { hasSectionPermission, reads } from '../sectionRights'
import { BOTH, MOBILE, clicked } from './shared'

const { APP_ROUTES, ROUTE_STATES: S } = OV_CONSTANTS

export function covid(viewer: Viewer): MenuItem {
  // The client's external address decides three things below: where the entry links to, whether it
  // is permitted, and whether the first two sub-entries are hidden.
  const { client: { covid_19_external_urls: link }, hasCovidTracker, hasMarketplace, isVelmont } = viewer
  // Velmont's entry leads straight to providers who test for COVID-19,
  // and a client's link to its own page. Neither has these sub-entries.
  const hidden = isVelmont || !!link
  // `permission` fails only for a Velmont viewer who has no link and can't read doctors. On
  // mobile, the marketplace is tested before Velmont: with a marketplace the place is 7 for
  // everybody, without one it is 5 for Velmont and 8 for the others. The vaccine tracker doesn't
  // use the shared `hidden`, so a client's link alone doesn't hide it.
  return {
    id: 'covid-item', title: isVelmont ? translate('COVID-19 Testing') : translate('COVID-19'), state: 'covidResources',
    link, permission: !isVelmont || !!link || reads(viewer, 'doctors'), select: [S.COVID], order: 2,
    order_mobile: hasMarketplace ? 7 : isVelmont ? 5 : 8, platform: isVelmont ? MOBILE : BOTH, icon: 'virus',
    mixpanel_event: clicked('COVID-19'),
    sub_items: [
      {
        id: 'covid-resource-subitem', title: translate('Find Resources'), state: 'covidResources', hidden,
        select: [
          S.COVID_RESOURCES, S.RESOURCE_DETAIL, S.COVID_RESOURCE_CATEGORY, S.RESOURCE_CATEGORY,
          S.COVID_RESOURCE_CATEGORY_LIST,
        ],
      },
      {
        id: 'covid-informed-subitem', title: translate('Stay Informed'), state: 'covidContent', hidden,
        select: [S.COVID_DETAIL, S.COVID_CONTENT],
      },
      {
        id: 'covid-vaccine-subitem', title: translate('Vaccine Tracker'), state: 'vaccineTracker',
        select: [S.VACCINE_TRACKER], hidden: isVelmont || !hasCovidTracker,
      },
    ],
  }
}

/**
 * The sub-entries have no flags of their own, so the client's `way_finding` setting is the one
 * condition for the whole section. The double negation turns a missing setting into a plain
 * `false`.
 */
export const navigator = ({ client }: Viewer): MenuItem => ({
  id: 'navigator', title: translate('Navigator'), state: 'explore', permission: !!client.way_finding,
  order: 11, order_mobile: 16, platform: BOTH, icon: 'location-navigator', mixpanel_event: clicked('Navigator'),
  sub_items: [
    { id: 'explore', title: translate('Explore'), state: 'explore', select: [S.EXPLORE, APP_ROUTES.GOZIO.FAVORITES] },
    {
      id: 'transportation', title: translate('Transportation'), state: 'transportation',
      select: [APP_ROUTES.GOZIO.TRANSPORTATION, APP_ROUTES.GOZIO.VIEW_PARKING_IMAGE, S.PLACE_PROFILE, S.PLACES],
    },
    { id: 'saveMySpot', title: translate('Save My Spot'), state: 'saveMySpot', select: [S.SAVE_MY_SPOT] },
  ],
})

/**
 * Live Chat is the one sub-entry with a condition; the rest depend on the parent's permission.
 * Velmont gets other places because its menu is numbered separately, so a change to one number of
 * a pair leaves the other edition as it was.
 */
export function support(viewer: Viewer): MenuItem {
  return {
    id: 'support-item', title: translate('Support'), state: 'support',
    permission: hasSectionPermission(viewer, 'support'),
    select: [S.SUPPORT, S.OTHER_SUPPORT_DETAIL_SECTION, S.OTHER_SUPPORT_SECTION],
    order: viewer.isVelmont ? 18 : 17, order_mobile: viewer.isVelmont ? 13 : 19, platform: BOTH, icon: 'question',
    mixpanel_event: clicked('Support'),
    sub_items: [
      {
        id: 'knowledge-center-subitem', title: translate('Knowledge Center'), state: 'knowledgeCenter',
        select: [
          S.KNOWLEDGE_CENTER, S.KNOWLDEGE_CENTER_SECTIONS, S.KNOWLEDGE_CENTER_ARTICLES, S.EDIT_DOCUMENT,
          S.MOVE_DOCUMENT, S.PLAN_DETAIL, S.YOUR_DOCUMENTS,
        ],
      },
      { id: 'email-subitem', title: translate('Email Us'), state: 'emailUs', select: [S.SUPPORT_EMAIL] },
      {
        id: 'live-chat-subitem', title: translate('Live Chat'), state: 'liveChat', select: [S.LIVE_CHAT],
        hidden: !viewer.hasLiveChat,
      },
      {
        id: 'schedule-call-subitem', title: translate('Schedule a Call'), state: 'scheduleCall',
        select: [S.SUPPORT_SCHEDULE_CALL],
      },
    ],
  }
}
