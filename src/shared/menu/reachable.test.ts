/*
 * Takes each right on its own, with and without Velmont, and checks the menu against the route
 * guards. A viewer with just that right gets our menu and a client's menu that allows everything.
 * No entry may lead to a refused page, and both the right's own page and the starting page must be
 * within reach.
 */
import { expect, test } from 'vitest'
import { OV_CONSTANTS } from '@/core/constants'
import { pageOpens } from '@/core/guard/pathOpens'
import { hasStateAccess } from '@/core/guard/rights'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import { registerStates } from '@/core/router'
import type { PageName } from '@/core/routes'
import { routes } from '@/routes'
import '@/services'
import { destinationOf } from './destinations'
import { firstReadableArea } from './firstReadableArea'
import type { ClientMenuItem, MenuItem } from './menuItem'
import { desktopList, mobileList } from './menuLists'
import { menuMergeDefaults } from './menuMergeDefaults'
import { viewerOf } from './menuSources'
import { mergeClientMenu } from './mergeClientMenuItem'
import { getStaticMenuItems } from './staticMenu'

const { KINFOLD_READ_PERMISSION, SECTIONS_MAP } = OV_CONSTANTS

registerStates(routes)

type SectionName = keyof typeof SECTIONS_MAP

/** The page that each right opens in the menu. Visits and data sharing are parts of other pages. */
const PAGES: Record<SectionName, PageName | undefined> = {
  all: 'dashboard', claims: 'claims_financials', clinicalSummaryAll: 'clinical_summary', allergy: 'allergies',
  careNeeds: 'clinical_summary', carePlans: 'clinical_summary', diagnose: 'clinical_summary', encounter: 'health_timeline',
  familyHistory: 'family_history', immunization: 'clinical_summary', procedure: 'clinical_summary', surgery: 'clinical_summary',
  vital: 'clinical_summary', labs: 'labs', medication: 'medications_pharmacies', pharmacies: 'pharmacies_list',
  healthSurvey: 'health_assessments', myFitness: 'my_fitness', doctors: 'doctors_list', scheduling: 'upcoming_appointments_list',
  teladoc: 'talk_to_doctor', visit: undefined, digitalWallet: 'id_cards', myPolicy: 'plan_benefits', journeys: 'journeys',
  healthCalendar: 'health_calendar_months', profileSettings: 'profile', dataSharing: undefined, restricted: 'kinfold',
}
/**
 * The `undefined` for the calendar means that no page is demanded for that right.
 */
const VELMONT_PAGES: typeof PAGES = { ...PAGES, journeys: 'programs', healthCalendar: undefined }

const cases = (Object.keys(SECTIONS_MAP) as SectionName[]).flatMap((name) => [[name, false], [name, true]] as const)

test.each(cases)('who may read only "%s" finds its page, where they start, and no entry that is refused (Velmont: %s)', (name, isVelmont) => {
  const rights = sectionPermissions({ [SECTIONS_MAP[name]]: KINFOLD_READ_PERMISSION }, false)
  Orvia.rootScope.kinfoldSectionPermissions = rights
  // The settings open the optional entries, so that rights alone decide. No profile is passed, so
  // `viewerOf` would turn off price comparison and doctor calls; both are set afterwards, as are
  // `rights` and `isVelmont`.
  const viewer = {
    ...viewerOf({
      settings: {
        my_benefits_section_id: 4, has_eligible_program_resources: true,
        client_info: { telemedicine_partners: [{ id: 1, name: 'nurse_line' }] },
        member_permissions: { journey_permission: true, kinfold_permission: true, rewards_permission: true, talk_to_counsellor_permission: true },
      },
      dashboard: { dashboard_visible_programs: [{}] },
    }, false),
    isVelmont, rights, hasPriceCompare: true, hasTalkToDoctor: true,
  }
  // Tiles and side menu are checked together, sub-entries included. Entries whose key has no page,
  // such as the live chat, give undefined and can't count as refused.
  const items = getStaticMenuItems(viewer)
  const shown = [...mobileList(items), ...desktopList(items).flatMap((item) => [item, ...item.sub_items ?? []])]
  const pageOf = ({ default_sub_item_id, state }: MenuItem) => destinationOf(default_sub_item_id || state, viewer)?.state
  const refused = shown.filter((item) => {
    const page = pageOf(item)
    return page && !pageOpens(page)
  })
  expect(refused.map(({ id }) => id)).toEqual([])
  // Clients allow all their entries, also to helpers.
  const allowed = Object.keys(menuMergeDefaults(viewer)).map((id) => ({ id, allowed_access: true }) as ClientMenuItem)
  // `allowed_access` overrides our permission, so only the search for an open way in
  // `mergeClientMenuItem` can still drop an entry. These entries have no sub-entries to fall back
  // on.
  const ofClient = mergeClientMenu(allowed, viewer).map(pageOf).filter((page) => !!page)
  expect(ofClient.filter((page) => !hasStateAccess(routes.find(({ name }) => name === page)!))).toEqual([])
  // `undefined` lets rights without a page pass, and also viewers without a starting area.
  // `dashboard` is added by hand, so it needs no entry of its own.
  const pages = [undefined, 'dashboard', ...shown.map(pageOf)]
  expect(pages).toContain((isVelmont ? VELMONT_PAGES : PAGES)[name])
  expect(pages).toContain(firstReadableArea(rights))
})
