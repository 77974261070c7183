import { configConstant } from '../environment'
import { Orvia } from '../orvia'

/** Fetches pictures ahead of the screens that show them. The phone app has them built in. */
export class ImageCache {
  precache(url?: string) {
    if (url && !configConstant.IS_MOBILE) new Image().src = url
  }
}

declare module '../orvia' {
  interface Services { imageCache: ImageCache }
}
Orvia.service('imageCache', () => new ImageCache())
