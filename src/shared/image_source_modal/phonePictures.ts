import { OV_CONSTANTS } from '@/core/constants'
import type { Device } from '@/core/native/bridge'
import { Orvia } from '@/core/orvia'
import { translate } from '@/core/texts/texts'
import { showSnackBar } from '../snack_bar/showSnackBar'

const QUALITY = 92
const MOST_PICTURES = 10
const STORAGE = 'READ_EXTERNAL_STORAGE'
/** Whether reading photos needs a permission. From Android 13 on it is never granted, and the system's photo picker needs none. */
const needsRight = ({ platform, version }: Device) => platform === OV_CONSTANTS.ANDROID_PLATFORM_STRING && parseInt(version) < 13

/** The camera changes the status bar, even when it fails, so reset it. */
async function backFromCamera<Result>(result: Promise<Result>) {
  try {
    return await result
  } finally {
    Orvia.services.statusBarService.resetStatusBar()
  }
}

/** Resolves with the address of one picture; rejects when the member backs out. */
export async function getPicture(source: 'camera' | 'library'): Promise<string> {
  const { deviceService, statusBarService } = Orvia.services
  const { camera } = await deviceService.ready
  return statusBarService.convert(await backFromCamera(camera.getPicture({ quality: QUALITY, source })))
}

/** Resolves with the addresses, or with nothing when the app may not read photos. */
export async function getPictures(): Promise<string[] | void> {
  const { deviceService, statusBarService } = Orvia.services
  const { device, imagePicker, permissions } = await deviceService.ready
  if (needsRight(device) && !await permissions.check(STORAGE) && !await permissions.request(STORAGE)) {
    return showSnackBar(translate('To choose photos, please allow the app to see them in the settings of your device.'))
  }
  const paths = await backFromCamera(imagePicker.getPictures({ quality: QUALITY, maximumImagesCount: MOST_PICTURES }))
  return paths.map(statusBarService.convert)
}
