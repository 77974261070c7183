import { computed, onScopeDispose, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import { leadOn } from '@/core/leadOn'
import { loading } from '@/core/loading/loading'
import { noteInAddress } from '@/core/noteInAddress'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ApiError } from '@/core/rest/client'
import type { ScreenInputs } from '@/core/screens'
import { sending, whenSent } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'

export function ViewParkingImageCtrl(services: Services, { params }: ScreenInputs) {
  const { cameraFactory, commonUtils, gozioLocationService, placeService } = services
  const hospitalId = params.hospitalId as string | undefined
  let isHere = true
  let photo: File | undefined

  const vm = reactive({
    title: commonUtils.getTranslatedTitle('view_parking_image'),
    parking: loading(() => placeService.getParking().catch((error: ApiError) => {
      if (error.status !== OV_CONSTANTS.settings.NOT_FOUND) throw error
    })),
    /** Object URL of a new photo, until it is saved. */
    preview: undefined as string | undefined,
    image: computed((): string | undefined => vm.preview ?? (vm.parking.data?.image || undefined)),
    mayTake: !!hospitalId,
    saving: sending(() => translate('Something went wrong. Please try again in a moment.'), { mayRepeat: true }),
    take, save,
    leave: () => { void leaveFor('transportation') },
  })
  /** Leaves the page when it has no photo to show, unless the member is already on the way to another page. */
  function goOn() { void leadOn('transportation', { params: undefined }) }
  function forgetPreview() {
    if (vm.preview) URL.revokeObjectURL(vm.preview)
    vm.preview = undefined
  }
  onScopeDispose(() => { isHere = false; forgetPreview() })

  function take() {
    void cameraFactory.triggerCamera((file) => {
      if (!isHere) return
      forgetPreview()
      photo = file
      vm.preview = URL.createObjectURL(file)
    }, undefined, () => { if (isHere && !vm.image) goOn() })
  }

  function save() {
    const isNew = !!vm.preview
    const spot = { image: isNew ? photo : '' as const, siteId: hospitalId ?? vm.parking.data?.site_id }
    return vm.saving.send(() => gozioLocationService.saveParkingSpot(spot), (saved) => {
      if (!saved) return
      if (!isNew) return goOn()
      forgetPreview()
      vm.parking.data = { site_id: saved.siteId, image: saved.image }
    })
  }

  whenSent(() => vm.parking.load())
  // Wait until it is known whether a photo is saved: cancelling the camera leaves this page only if there is none.
  if (params.camera && hospitalId) {
    watch(() => vm.parking.isLoading, () => {
      // Drop the query parameter. Otherwise coming back to this page would open the camera again.
      void noteInAddress({ camera: undefined })
      take()
    }, { once: true })
  }
  return vm
}
export type ViewParkingImageCtrl = ReturnType<typeof ViewParkingImageCtrl>
