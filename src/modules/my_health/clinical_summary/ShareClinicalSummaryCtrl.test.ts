/*
 * Checks which sections the share form offers and sends, once for a helper with few rights and
 * once for the member. Each case sets rights and route, starts the controller, waits for its lists
 * and then sends.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import '@/services'
import { OV_CONSTANTS } from '@/core/constants'
import { sectionPermissions } from '@/core/guard/sectionPermissions'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { ShareClinicalSummaryCtrl } from './ShareClinicalSummaryCtrl'

const { CLINICAL_SUMMARY_MAP: { allergies, labs, medications }, KINFOLD_ALL_PERMISSION: ALL, KINFOLD_READ_PERMISSION: READ, SECTIONS_MAP } = OV_CONSTANTS
/**
 * An id apart from the three named sections, which the member's case still expects to be offered.
 */
const NEW = 99

// Each case gives a title, whether the user is the member, the rights, and the sections expected
// in order. In the first, labs may only be read, so they drop out.
test.each([
  ['whoever may change the medicines alone', false, sectionPermissions({ [SECTIONS_MAP.medication]: ALL, [SECTIONS_MAP.labs]: READ }, false), [medications]],
  ['members themselves, with all that the platform lists', true, sectionPermissions({}, true), [allergies, medications, labs, NEW]],
])('the summary is shared by %s', async (_, isOriginalUser, rights, sections) => {
  Orvia.rootScope.kinfoldSectionPermissions = rights
  vi.spyOn(Orvia.services.kinfoldService, 'isOriginalUser').mockReturnValue(isOriginalUser)
  // The controller reads the route's name once at its start, so this has to come first.
  router.globals.current = { name: 'share_clinical_summary' }
  // The request never settles, so nothing that follows a successful share runs.
  const shareClinicalSummary = vi.fn((_: object) => new Promise(() => {}))
  // The platform refuses whatever isn't shared with a helper.
  const own = async () => isOriginalUser ? [] : Promise.reject(new Error('refused'))
  const services = {
    ...Orvia.services, doctorsService: { getOwnPhysicians: own }, familyMemberService: { getFamilyMemberList: own, getFamilyHistoryTree: own },
    clinicalSummaryService: {
      shareClinicalSummary, getClinicalSummarySectionChoices: async () => [allergies, medications, labs, NEW].map((id) => ({ id, display_text: '' })),
    },
    kinfoldService: {
      getAgeOfConsent: async () => 16, getKinfoldMembers: async () => [], getKinfoldRelationshipChoices: async () => [], getKinfoldTerm: async () => '',
    },
  } as unknown as Services
  const vm = effectScope().run(() => ShareClinicalSummaryCtrl(services, { params: {} } as never))!
  // Recipients stay undefined until all their lists have loaded. For the helper this also shows
  // that the refused lists weren't requested.
  await vi.waitFor(() => expect(vm.recipients).toHaveLength(1))
  expect(vm.choices.data!.sections.map(({ id }) => id)).toEqual(sections)

  // Sharing reads the relationship's id, so one must be set before sending.
  vm.person.relationship = { id: 'friend' } as never
  void vm.send()
  await vi.waitFor(() => expect(shareClinicalSummary.mock.lastCall![0]).toMatchObject({ sections }))
})
