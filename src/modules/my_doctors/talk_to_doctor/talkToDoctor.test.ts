import { flushPromises } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { Orvia } from '@/core/orvia'
import '@/areas'
import '@/services'
import { TalkToDoctorCtrl } from './TalkToDoctorCtrl'

test('the doctor gets every photo, and none of them twice', async () => {
  const { teladocService } = Orvia.services
  vi.spyOn(teladocService, 'getTeladocPrerequisites').mockReturnValue(new Promise(() => {}))
  const upload = vi.spyOn(teladocService, 'uploadAttachments').mockResolvedValue({ consultation_id: 7 })
  const counts = () => upload.mock.calls.map(([form]) => [...form.keys()].length)
  const vm = effectScope().run(() => TalkToDoctorCtrl(Orvia.services, { params: {} }))!
  vm.step = 'photos'
  vm.addPhotos([new File(['a'], 'a.png')])
  vm.sendPhotos()
  vm.addPhotos([new File(['b'], 'b.png')])
  await flushPromises()
  expect(vm.step).toBe('photos')
  vm.sendPhotos()
  await flushPromises()
  expect([vm.step, counts()]).toEqual(['terms', [1, 2]])

  vm.goBack()
  vm.sendPhotos()
  await flushPromises()
  expect([vm.step, counts()]).toEqual(['terms', [1, 2]])
})
