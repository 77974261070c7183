import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import '@/services'
import { openPdf } from './openPdf'
import OvPdfViewer from './ov_pdf_viewer.vue'

vi.mock('./openPdf')
vi.mock('../snack_bar/showSnackBar')

test('each part of a slow document is told until it shows or fails, and who can\'t read it here can take it along', async () => {
  let fail = (_: Error) => {}
  vi.mocked(openPdf).mockReturnValue({ document: new Promise((_, reject) => { fail = reject }), close() {} })
  const onPart = vi.fn()
  const viewer = mount(OvPdfViewer, {
    props: { url: '/letter.pdf', downloadPermission: true, onPart }, shallow: true,
    global: { mocks: { $t: (text: string) => text }, directives: { noStickyHover: {} } },
  })
  const hearPart = vi.mocked(openPdf).mock.lastCall![1]
  hearPart()
  fail(new Error('It has a password.'))
  await flushPromises()
  hearPart()
  expect(onPart).toHaveBeenCalledOnce()
  expect(viewer.findAll('button').map((button) => button.text())).toEqual(['Try Again', 'Download'])
})
