import { onScopeDispose, reactive } from 'vue'
import { latest } from '@/core/latest'
import { leadOn } from '@/core/leadOn'
import { leaveFor } from '@/core/openPage'
import type { Services } from '@/core/orvia'
import type { ScreenInputs } from '@/core/screens'
import { sending } from '@/core/sending/sending'
import { translate } from '@/core/texts/texts'

/** The photo that leads back to the car. */
export function ViewParkingImageCtrl(services: Services, { params }: ScreenInputs) {
  const { cameraFactory, commonUtils, gozioLocationService, placeService } = services
  const hospitalId = params.hospitalId as string | undefined
  const newest = latest()
  let isHere = true
  let photo: File | undefined
  let savedSite: string | undefined

  const vm = reactive({
    title: commonUtils.getTranslatedTitle('view_parking_image'),
    isLoading: true,
    image: undefined as string | undefined,
    /** What shows has yet to be saved. */
    isNew: false,
    mayTake: !!hospitalId,
    saving: sending(() => translate('Something went wrong. Please try again in a moment.'), { mayRepeat: true }),
    take, save,
    leave: () => { void leaveFor('transportation') },
  })
  /** Nothing is left to see here. Whoever goes elsewhere gives up the photo, too, and isn't led away from there. */
  function goOn() { void leadOn('transportation', { params: undefined }) }
  function forgetPreview() { if (vm.isNew && vm.image) URL.revokeObjectURL(vm.image) }
  onScopeDispose(() => { isHere = false; forgetPreview() })

  async function load() {
    const parking = await newest(placeService.getParking().catch(() => undefined))
    savedSite = parking?.site_id
    // A photo that was taken meanwhile wins.
    if (!photo) vm.image = parking?.image ?? undefined
    vm.isLoading = false
  }

  function take() {
    void cameraFactory.triggerCamera((file) => {
      if (!isHere) return
      forgetPreview()
      photo = file
      Object.assign(vm, { image: URL.createObjectURL(file), isNew: true })
    }, undefined, () => { if (isHere && !vm.image) goOn() })
  }

  function save() {
    const { isNew } = vm
    const spot = { image: isNew ? photo : '' as const, siteId: hospitalId ?? savedSite }
    return vm.saving.send(() => gozioLocationService.saveParkingSpot(spot), (saved) => {
      if (!saved) return
      if (!isNew) return goOn()
      forgetPreview()
      photo = undefined
      Object.assign(vm, { image: saved.image ?? undefined, isNew: false })
    })
  }

  void load().then(() => { if (params.camera && hospitalId) take() })
  return vm
}
export type ViewParkingImageCtrl = ReturnType<typeof ViewParkingImageCtrl>
