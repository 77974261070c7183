import { expect, test, vi } from 'vitest'
import '@/services'
import '@/shared/commonUtils/later'
import '@/modules/medications_pharmacies/clientConfigService'
import '@/modules/my_health/connected_health/dodirUPIService'
import '.'
import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { router } from '@/core/router'
import { provideFiles } from '@/core/screens'
import type { KinfoldMember } from '@/shared/records/kinfoldMember'

type Called = Record<string, (...given: unknown[]) => unknown>
const services = Orvia.services as unknown as Record<string, Called>
const { KINFOLD_INVITE_STATUS: { ACTIVE, EXPIRED, PENDING_TRANSFER }, SECTIONS_MAP } = OV_CONSTANTS
const send = vi.spyOn(window, 'fetch').mockImplementation(async () => new Response('{}'))
provideFiles({ template: (path) => async () => path === 'gone' ? Promise.reject(new Error('lost')) : { default: {} }, controller: () => undefined })

test.each([
  ['quizService', `getReadOnlyQuestionKeys getMedicalCondition getAllergyType fetchAllergyIds getFurtherChoiceOfDisease addModelToObject
    createDiseaseFieldsMap createDependentFieldsMap createSurgeryFieldsMap createDetailedSurgeryFieldsMap createTeladocDiseaseFieldsMap
    createReactionMapping getDiseaseFieldsCurrentValues getOtherDiseaseFieldsCurrentValues getDiseaseSubcategories
    getSurgerySubcategories createDetailedSurgeryMapping getSurgeryFieldsCurrentValues getOtherSurgeryFieldsCurrentValues
    getOtherCategorySurgeryFieldAnswer getAllergyFieldsCurrentValues createAllergyReactionMapping getOtherAllergyFieldsCurrentValues
    getDiseasesPayload getSurgeryPayload getOtherSurgeryPayload getOtherSurgeryModalPayload getAllergyPayload getOtherAllergyPayload
    getAnswers getTeladocDiseaseFieldsCurrentValues getTeladocDiseaseAnswers getTeladocDiseasesPayload`],
  ['baseHealthService', `getRiskComponentKeysForAssessPayload getRiskFactorKeyForAssessPayload getConstantValueForRiskComponentKey
    getValueForRiskComponentKey setRequestPayloadDictForAssess updateRequestPayloadDictForAssess getRequestPayloadDictForAssess
    getImageFromAction`],
  ['kinfoldFactory', `getKinfoldInviteData clearKinfoldInviteData checkAttestationRequired showAlert isChildrenTypeRelation
    showPermissionDependencyModal showExtraWarningModal showNewChildManageModal showAboveAgeOfConsentChildManageModal
    goToAttestationPage kinfoldProfileRedirect removeSuggestion setMemberFlags hitBasicKinfoldAPIs
    goToAddMemberFlowFinalSuccessState validatedPermissions reInviteKinfoldMember`],
  ['Divurodarez', 'setErrorInterceptor setVerbose'],
  ['dodirUPIFactory', 'connectMedicalSource medicalConsentRequiredApiSuccessCallBack'],
  ['profileService', 'clearUserLanguage'], ['familyMemberSurveyFactory', 'refreshDiseaseSelectpickers'],
  ['achievementService', 'getCachedImagePromise'], ['supportService', 'setAnchorTagTargetAttribute'],
  ['$translate', 'getCurrentOrProposedLanguage instant'], ['translationStorage', 'get put'], ['moment', 'utc tz'],
])('%s has what views call', (owner, names) => {
  expect(names.split(/\s+/).filter((name) => typeof services[owner]![name] !== 'function')).toEqual([])
})

test.each([
  ['GeneralHealthHRAQuiz', 'general-health-hra-quiz'], ['WhatsYourPlanSurveyQuiz', 'sleep-apnea-management-quiz'],
  ['DiabetesSurveyQuiz', 'diabetes-survey'], ['NutritionCheckInTwoSurvey', 'nutrition-check-in-two-survey'],
])('%s is read and answered at one address', async (name, path) => {
  // Call the methods detached from their service, as views may do.
  const { [`get${name}`]: read, [`submit${name}`]: answer } = services.hraService!
  await read!()
  await answer!({ q1: 2 })
  expect(send.mock.calls.slice(-2).map(([url, sent]) => [sent!.method, String(url).split('/member/')[1], sent!.body]))
    .toEqual([['GET', path, undefined], ['POST', path, '{"q1":2}']])
})

test('answers are summed up from ten arguments', () => {
  const { createDependentFieldsMap, createDiseaseFieldsMap, getAnswers } = services.quizService!
  createDiseaseFieldsMap!({ answer: { options: { heart: { display_name: 'Heart', options: [{ id: 1, display_text: 'Murmur' }] } } } })
  createDependentFieldsMap!([{ id: 4, display_text: '30 to 39' }])
  const kinds = (text: string) => ({ 1: { [text]: { id: 9, selected: true } } })
  const when = { month: 3, year: 2021 }
  expect(getAnswers!(
    { Heart: { id: 'heart', selected: true, currentValues: [{ id: 1, model: { id: 1, value: 4 } }] } },
    { Fracture: { id: 1, selected: true, model: { ...when, bone: 'Wrist' } } }, [{ id: 1, model: { id: 'Tonsils', ...when } }],
    { 1: 'bone' }, [{ id: 1, model: { id: 'Gout', age: 4 } }], kinds('Mild'), kinds('Left'),
    { Food: { id: 'food', selected: true, allergies: [{ id: 8, display_text: 'Milk', selected: true, OtherReaction: [] }] } },
    { 8: [{ id: 81, display_text: 'Rash', selected: true }] }, [{ id: 1, model: { name: 'Dust', reaction: 'Cough' } }],
  )).toEqual({
    diseases: [
      { medicalCondition: 'Heart', disease: 'Murmur', onsetAge: '30 to 39', type: ' - Mild' },
      { medicalCondition: 'Other', disease: 'Gout', onsetAge: '30 to 39' },
    ],
    surgeries: [
      { surgery: 'Fracture', onsetAge: '03-2021', detail: 'Wrist', type: ' - Left' }, { surgery: 'Tonsils', onsetAge: '2021-03-01' },
    ],
    allergies: [{ Type: 'Food', Allergy: 'Milk', Reaction: 'Rash' }, { Type: 'Other', Allergy: 'Dust', Reaction: 'Cough' }],
  })
})

test('what Kinfold shows of members and their rights goes by what the view hands over', async () => {
  const { setMemberFlags, showExtraWarningModal, validatedPermissions } = services.kinfoldFactory!
  const child = { status: PENDING_TRANSFER, relation_category: 'Children', date_of_birth: '2020-01-01' } as KinfoldMember
  const own = { [PENDING_TRANSFER]: { flag: 'Soon theirs', validateChildrenRelation: true } }
  expect(setMemberFlags!([child, { ...child, date_of_birth: '1980-01-01' }, { status: EXPIRED }, { status: ACTIVE, flag: 'New' }], own))
    .toMatchObject([{ flag: 'Soon theirs' }, { flag: undefined }, { flag: 'Invite Expired', flagColor: 'gray' }, { flag: 'New' }])
  expect([validatedPermissions!({ 14: 1, 15: 2, 16: '' }, 14), validatedPermissions!({ 14: 1, 15: 2, 16: '' }, 16)])
    .toEqual([{ 14: 1 }, { 14: 1, 15: 2 }])

  // The right to providers opens more than its name says, so it needs a warning. Labs, at index 1, need none.
  const rights = { [SECTIONS_MAP.doctors]: 2 }
  const sections = [{ id: SECTIONS_MAP.doctors }, { id: 14 }]
  await showExtraWarningModal!(rights, sections, 1)
  const refused = expect(showExtraWarningModal!(rights, sections, 0)).rejects.toBeUndefined()
  await vi.waitFor(() => expect(Orvia.services.modalService.stack).toHaveLength(1))
  Orvia.services.modalService.dismissAll()
  await refused
})

test('whoever has agreed connects a source of records, and the page knows meanwhile that it loads', async () => {
  const { dodirUPIService } = Orvia.services
  const connect = vi.spyOn(dodirUPIService, 'humanConnect').mockImplementation(() => {})
  const { connectMedicalSource, medicalConsentRequiredApiSuccessCallBack } = services.dodirUPIFactory!
  medicalConsentRequiredApiSuccessCallBack!(false)
  const page = { ajaxLabsFinish: true, apiLabsError: false }
  const connected = connectMedicalSource!(() => {}, () => {}, page)
  expect(page.ajaxLabsFinish).toBe(false)
  await connected
  expect(page).toEqual({ ajaxLabsFinish: true, apiLabsError: false })
  expect(connect).toHaveBeenCalledWith('medical')
})

test('a dialog tells when it shows, if it does, and when it has gone', async () => {
  const open = (templateUrl: string) =>
    Orvia.services.modalService.open({ templateUrl } as never) as unknown as Record<'closed' | 'opened', Promise<void>>
  const { closed, opened } = open('views/modals/simple_text_modal')
  await opened
  Orvia.services.modalService.dismissAll()
  await closed
  await expect(open('gone').opened).rejects.toBeUndefined()
})

test('what the app calls, too, takes what these views hand over', () => {
  expect(services.clientConfigService!.isEnabled!('chat')).toBe(false)
  services.commonUtils!.openInsurance2FAModal!(true, false)
  expect(Orvia.services.modalService.stack.at(-1)?.options.backdrop).toBe(true)
  Orvia.services.modalService.dismissAll()
})

test('a failure has its body at hand, and the page its own ways', () => {
  const failure = new ApiError(400, { status: 400, data: { data: 'Too long' }, config: { url: '', method: 'GET', params: {} } })
  expect((failure as unknown as { data: unknown }).data).toEqual({ data: 'Too long' })

  const { assignValueToObjectKey, completedChallenges, redirectToInternalUrl, reloadState } = Orvia.rootScope as unknown as Called
  const record = {}
  assignValueToObjectKey!(record, 'isOpen', true)
  expect([record, completedChallenges]).toEqual([{ isOpen: true }, []])
  const reload = vi.spyOn(router.stateService, 'reload').mockResolvedValue(undefined as never)
  reloadState!()
  expect(reload).toHaveBeenCalled()
  redirectToInternalUrl!('/labs/')
  expect(location.hash).toBe('#/labs/')
})
