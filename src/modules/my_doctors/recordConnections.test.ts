import { beforeEach, expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import '@/services'
import './doctorsService'

const { commonUtils, Divurodarez, doctorsService, dynamicSettingsService } = Orvia.services
const call = { get: vi.fn(), post: vi.fn() }
const one = vi.spyOn(Divurodarez, 'one').mockReturnValue({ ...call, inBackground: () => call } as never)
beforeEach(() => { vi.clearAllMocks() })

test('whoever waits for a portal’s answer gets the refusal itself', async () => {
  const refusal = { detail: 'No such portal' }
  call.get.mockRejectedValue(new ApiError(400, { status: 400, data: refusal, config: { url: '', method: 'GET', params: {} } }))
  await expect(doctorsService.getAutomationStatus(5)).rejects.toEqual({ status: 400, response: refusal })
})

test('the survey is about a provider or a facility, never about both', async () => {
  call.get.mockResolvedValue({})
  await doctorsService.getConnectionRefusalSurvey('records', 7, true)
  await doctorsService.getConnectionRefusalSurvey('records', 7)
  expect(call.get.mock.calls).toEqual([[{ practice: 7 }], [{ physician: 7 }]])
  expect(one).toHaveBeenLastCalledWith(expect.any(String), 'records')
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
