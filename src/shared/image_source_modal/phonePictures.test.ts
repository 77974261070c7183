import { expect, test, vi } from 'vitest'
import { Orvia } from '@/core/orvia'
import { getPictures } from './phonePictures'

const stand = (name: string, service: object) => Orvia.service(name as never, () => service as never)
const shell = {
  device: {}, imagePicker: { getPictures: async () => ['a.jpg', 'b.jpg'] },
  permissions: { check: async () => false, request: vi.fn(async () => false) },
}
stand('deviceService', { ready: Promise.resolve(shell) })
stand('statusBarService', { convert: (path: string) => path, resetStatusBar() {} })

// The last number counts the requests for permission, and one request also means no pictures.
// '8.1.0' is read as 8; iOS '12.5' is below 13, too, but the platform rules it out.
test.each([
  ['Android', '8.1.0', 1], ['Android', '12', 1], ['Android', '13', 0], ['Android', '16', 0], ['iOS', '12.5', 0],
])('photos on %s %s, where the right to see files is refused', async (platform, version, asked) => {
  // The rows share this mock, so without clearing it the second row would count two calls.
  shell.permissions.request.mockClear()
  shell.device = { platform, version }
  expect(await getPictures()).toEqual(asked ? undefined : ['a.jpg', 'b.jpg'])
  expect(shell.permissions.request).toHaveBeenCalledTimes(asked)
})
