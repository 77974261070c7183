import type Cropper from 'cropperjs'
import { onScopeDispose, reactive, watch } from 'vue'
import { OV_CONSTANTS } from '@/core/constants'
import type { ModalInstance } from '@/core/modal/modalService'
import type { Services } from '@/core/orvia'
import { router } from '@/core/router'
import { translate } from '@/core/texts/texts'
import { getCurrentTheme } from '../commonUtils/device/getCurrentTheme'
import { drawingRefusal } from '../commonUtils/files/drawingRefusal'
import { drawnScale } from '../image_source_modal/toPictureFile'
import { createCropper, moveWithKeys, turn } from './cropper'

interface CropperInputs {
  file: File
  /** "round" crops a circle; the default crop type a square, whatever the ratio says. */
  cropType: string | null
  aspectRatio?: number
  /** What the picture shows. */
  heading?: string
  /** Begins the names of the analytics events. */
  mixPanelParentEvent?: string
  modalInstance: ModalInstance<HTMLCanvasElement>
}

const { CROP_TYPE, ROUTE_STATES, THEME_NAME } = OV_CONSTANTS

function headingOf(heading?: string) {
  const shown = heading || (router.globals.current.name === ROUTE_STATES.ADD_MEDICINE ? 'Medicine' : '')
  return shown ? `${translate('Add Image')} ${translate('Of Your')} ${translate(shown)}` : translate('Add Image')
}

/** Closes with the part of the picture that the member keeps, drawn on a canvas. */
export function ImageCropperCtrl(
  { cameraFactory, commonUtils, mixPanelService }: Services,
  { file, cropType, aspectRatio, heading, mixPanelParentEvent = '', modalInstance }: CropperInputs,
) {
  const isVelmont = getCurrentTheme() === THEME_NAME.VELMONT
  const track = (suffix: string) =>
    mixPanelService.trackEvent(mixPanelParentEvent + (isVelmont ? `Add Image - ${suffix}` : suffix))

  const ratio = cropType === CROP_TYPE ? 1 : aspectRatio ?? NaN
  let cropper: Cropper | undefined
  const vm = reactive({
    heading: headingOf(heading),
    isRound: cropType === 'round',
    isVelmont,
    source: URL.createObjectURL(file),
    ready: false,
    broken: false,
    /** The newly chosen file is no picture, so the previous picture stays. */
    isNoPicture: false as boolean | undefined,
    /** Message for browsers that don't hand over the picture. */
    refusal: undefined as string | undefined,

    /** Runs when the picture has loaded. */
    async start(picture: HTMLImageElement) {
      cropper?.destroy()
      try {
        cropper = await createCropper(picture, ratio)
        vm.ready = true
      } catch (error) {
        // The cropper library couldn't be loaded.
        modalInstance.dismiss(error)
        commonUtils.openErrorModal(!navigator.onLine, navigator.onLine)
      }
    },
    fail() {
      cropper?.destroy()
      cropper = undefined
      vm.broken = true
    },
    moveWithKeys(event: KeyboardEvent) { if (cropper) moveWithKeys(cropper, event) },

    rotateImage(degrees = 90, suffix = 'Clicked Rotate Image') {
      track(suffix)
      turn(cropper!, degrees, ratio)
    },
    crop(suffix = 'Clicked Save Image') {
      track(suffix)
      vm.refusal = drawingRefusal()
      if (vm.refusal) return
      const whole = cropper!.getCanvasData()
      const longestSide = Math.max(whole.naturalWidth, whole.naturalHeight) * drawnScale(whole)
      modalInstance.close(cropper!.getCroppedCanvas({ fillColor: 'white', maxWidth: longestSide, maxHeight: longestSide }))
    },
    updateImage(replacement: File | undefined, suffix = 'Clicked Upload Image') {
      if (!replacement) return
      if (!isVelmont) track(suffix)
      vm.source = URL.createObjectURL(replacement)
    },
    takePhoto: () => cameraFactory.triggerCamera((photo) => vm.updateImage(photo)),
    close() {
      if (!isVelmont) track('Clicked x')
      modalInstance.dismiss('cancel')
    },
  })

  watch(() => vm.source, (_, old) => {
    URL.revokeObjectURL(old)
    vm.ready = vm.broken = false
  })
  onScopeDispose(() => {
    cropper?.destroy()
    URL.revokeObjectURL(vm.source)
  })
  return vm
}
export type ImageCropperCtrl = ReturnType<typeof ImageCropperCtrl>
