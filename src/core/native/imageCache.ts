import { configConstant } from '../environment'
import { Orvia } from '../orvia'

/** Loads pictures ahead of the screens that show them. The phone app contains them, so nothing loads there. */
export class ImageCache {
  precache(url?: string) {
    if (url && !configConstant.IS_MOBILE) new Image().src = url
  }
}

declare module '../orvia' {
  interface Services { imageCache: ImageCache }
}
Orvia.service('imageCache', () => new ImageCache())
