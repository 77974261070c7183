// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import '@/services'
import { Orvia } from '@/core/orvia'
import { ApiError } from '@/core/rest/client'
import { provideFiles } from '@/core/screens'
import { translate } from '@/core/texts/texts'
import { behaviours } from '../behaviours'
import { askMailedPassword } from './askMailedPassword'
import type { MailedPasswordCtrl } from './askMailedPassword'
import MailedPasswordModal from './mailed_password_modal.vue'

provideFiles({ template: () => async () => ({ default: {} }), controller: () => undefined })
Element.prototype.scrollIntoView = () => {}
const refused = (status: number, data: object = {}) => new ApiError(status, { data, config: {} } as never)

test('only the right password opens what was mailed', async () => {
  const access = vi.fn<(password: string) => Promise<string>>()
  const { result } = askMailedPassword({ fullName: 'Ada Fenwick', documentTitle: 'Health Summary document.', access })
  await flushPromises()
  const modal = Orvia.services.modalService.stack.at(-1)!
  const shown = mount(MailedPasswordModal, {
    props: { vm: modal.vm as MailedPasswordCtrl }, attachTo: document.body,
    global: { mocks: { $t: translate, $rootScope: { themeUrls: {} } }, plugins: [behaviours] },
  })
  const send = async (password: string) => {
    await shown.get('input').setValue(password)
    await shown.get('form').trigger('submit')
    await flushPromises()
    return shown.text()
  }

  await send('')
  expect(access).not.toHaveBeenCalled()

  access.mockRejectedValueOnce(refused(400, { data: { eob_doc_share: ['The password is wrong.'] } }))
  expect(await send('guess')).toContain('The password is wrong.')
  access.mockRejectedValueOnce(refused(503))
  expect(await send('again')).not.toMatch(/wrong|error/i)
  access.mockRejectedValueOnce(refused(500))
  expect(await send('again')).toContain('An error occurred while validating credentials.')

  access.mockResolvedValueOnce('the document')
  await send(' from the mail ')
  expect(access).toHaveBeenLastCalledWith('from the mail')
  expect(await result).toBe('the document')
  // Late imports need the jsdom document, which is gone after the test.
  await vi.dynamicImportSettled()
})
