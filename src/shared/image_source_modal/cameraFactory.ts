import { OV_CONSTANTS } from '@/core/constants'
import { Orvia } from '@/core/orvia'
import type { Services } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { getFileObjectFromData } from '../commonUtils/files/getFileObjectFromData'
import { showSnackBar } from '../snack_bar/showSnackBar'
import { toPictureFile } from './toPictureFile'

const { templateUrls } = OV_CONSTANTS
type UseFile = (file: File, ...extra: unknown[]) => void

/** Asks members where a picture should come from, and turns what they choose into a JPEG file. */
export class CameraFactory {
  constructor(private services: Services) {}

  /** Calls `use` with the file and `extra`. Without a picture, calls the second of `extra`, if that is a function. */
  async triggerCamera(use: UseFile, ...extra: unknown[]) {
    const address = await this.triggerCameraPromise().catch(() => undefined)
    const file = address && await this.#convert(address)
    if (file) return use(file, ...extra)
    const [, cancel] = extra
    if (typeof cancel === 'function') cancel()
  }

  triggerCameraPromise = (showHelp: string | null = null): Promise<string> =>
    this.services.modalService.open({
      templateUrl: templateUrls.imageSourceModal, controller: 'SelectImageSourceModalCtrl', resolve: { showHelp },
    }).result

  async triggerCameraWithMultiSelect(use: (files: File[]) => void) {
    const addresses = await this.services.modalService.open({
      templateUrl: templateUrls.imageSourceModal, controller: 'MultiSelectImageSourceModalCtrl',
    }).result.catch(() => [])
    const files: File[] = []
    for (const address of addresses) {
      const file = await this.#convert(address)
      if (file) files.push(file)
    }
    if (files.length) use(files)
  }

  async triggerCameraWithDocsSupport(use: (file: File) => void) {
    const chosen = await this.services.modalService.open({
      templateUrl: templateUrls.docSourceModal, controller: 'DocSourceModalCtrl',
    }).result.catch(() => undefined)
    const file = typeof chosen === 'string' ? await this.#convert(chosen) : chosen
    if (file) use(file)
  }

  dataURItoBlob = (dataUri: string): Blob => getFileObjectFromData(dataUri, '')

  async #convert(address: string) {
    try {
      return await toPictureFile(address)
    } catch {
      showSnackBar(translate('Please upload a valid image file'))
    }
  }
}

declare module '@/core/orvia' {
  interface Services { cameraFactory: CameraFactory }
}
Orvia.service('cameraFactory', (services) => new CameraFactory(services))
