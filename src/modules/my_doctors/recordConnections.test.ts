import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import '@/services'
import './doctorsService'

const { appStorage, commonUtils, Divurodarez, doctorsService, dynamicSettingsService } = Orvia.services
const call = { get: vi.fn(), getCached: vi.fn(), post: vi.fn() }
const one = vi.spyOn(Divurodarez, 'one').mockReturnValue({ ...call, inBackground: () => call } as never)
beforeEach(() => { vi.clearAllMocks() })

test('the survey is about a provider or a facility, never about both', async () => {
  call.get.mockResolvedValue({})
  await doctorsService.getConnectionRefusalSurvey('records', 7, true)
  await doctorsService.getConnectionRefusalSurvey('records', 7)
  expect(call.get.mock.calls).toEqual([[{ practice: 7 }], [{ physician: 7 }]])
  expect(one).toHaveBeenLastCalledWith(expect.any(String), 'records')
})

test('what the platform leaves empty takes nothing else along: no locations of a provider, no questions of a survey', async () => {
  const ivers = { accumulated_status: 2, location_mrc_support_map: null }
  call.getCached.mockResolvedValue({ physicians: { 7: ivers, 8: null }, practices: null })
  expect(await doctorsService.mrcStatus({ physician: [7, 8], provider_credential_workflow: true }))
    .toEqual({ physicians: { 7: { ...ivers, location_mrc_support_map: [] } }, practices: {} })
  call.get.mockResolvedValue({ is_survey_completed: false, refusal_survey: null })
  expect(await doctorsService.getConnectionRefusalSurvey('records', 7)).toEqual({ is_survey_completed: true, refusal_survey: [] })
})

test('a lab is no provider: its release completes no to-do', async () => {
  vi.spyOn(dynamicSettingsService, 'memberDynamicSettings').mockResolvedValue({ member_info: {} } as never)
  const readAgain = vi.spyOn(dynamicSettingsService, 'refreshMemberDynamicSettingsCache').mockResolvedValue({} as never)
  vi.spyOn(commonUtils, 'captureException').mockImplementation(() => {})
  call.post.mockResolvedValue({})
  await doctorsService.authorizePractices({ practice: 31, is_lab: true, signature: '' })
  expect(readAgain).not.toHaveBeenCalled()
  await doctorsService.authorizePractices({ practice: 36, is_lab: false, signature: '' })
  expect(readAgain).toHaveBeenCalledOnce()
})

test('what a helper reads of a portal stays new to the member', async () => {
  appStorage.set('user_info', { is_original_user: false })
  await doctorsService.markPortalSeen([6])
  expect(call.post).not.toHaveBeenCalled()
  appStorage.remove('user_info')
  await doctorsService.markPortalSeen([6])
  expect(call.post).toHaveBeenCalledOnce()
})

test('a profile asks anew how the records stand once something has changed there', async () => {
  one.mockRestore()
  const fetched = vi.fn(async (_: string) => new Response('{}'))
  vi.stubGlobal('fetch', fetched)
  const look = () => doctorsService.mrcStatus({ physician: [7], provider_credential_workflow: true })
  const credentials = { portal: 3, username: 'ada', password: 'secret', is_rsa_encrypted: true } as const
  await look()
  await look()
  for (const change of [
    () => doctorsService.medicalConnectionRevoke(5), () => doctorsService.createMemberPortal(credentials),
    () => doctorsService.dismissPortalCredentials({ member_connection_ids: [5], reason_id: 1 }),
  ]) {
    await change()
    await look()
  }
  expect(fetched.mock.calls.filter(([url]) => url.includes('mrc-status')).length).toBe(4)
})
