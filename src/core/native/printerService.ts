import { OV_CONSTANTS } from '../constants'
import { THEME_CONSTANTS } from '../edition'
import { Orvia } from '../orvia'
import type { Services } from '../orvia'
import { translate } from '../texts/texts'
import { openAddress, openEmptyWindow } from './openAddress'

const WIDTH = 616
/** Scales a photo down to one sheet, with room for the window's margins. */
const ONE_SHEET = 'display: block; max-width: 100%; max-height: 95vh'
/** Ratio of height to width above which a picture is cut into several sheets. */
const LONGEST_SHAPE = 3
const TIME_TO_READ = 10_000
const { images: { printWindowLoaders }, IMAGE_EXTENSIONS } = OV_CONSTANTS

function picture(address: string, size: { width?: number, height?: number, id?: string, alt?: string, style?: string } = {}) {
  return Object.assign(new Image(), { src: address, ...size }).outerHTML
}

/** Cuts a long picture into sheets. They overlap, so that no line is cut on both. */
function onSheets(address: string, shape: number) {
  // The picture's width, the part of it on each sheet, and the step to the next part, in hundredths of a sheet's height.
  const [width, shown, step] = [65, 95, 90]
  let sheets = ''
  for (let top = 0; top + shown - step < width * shape; top += step) {
    const part = picture(address, { style: `display: block; width: ${width}vh; max-width: 100%; margin-top: -${top}vh` })
    sheets += `<div style="height: ${shown}vh; overflow: hidden; break-inside: avoid">${part}</div>`
  }
  return sheets
}

/** The extension of a stored document. Undefined for addresses without a query: stored documents have one, with a signature. */
function extensionOf(address: string) {
  const [path, query] = address.split(/\?(.*)/s)
  return query === undefined ? undefined : /(?:^|[^/])\/[^/]+\.([^./]+)$/.exec(path!)?.[1]?.toLowerCase()
}

/** Fills the window and prints it once its pictures have loaded. Scripts can't run in it. */
function printIn(view: Window | null, body: string, onLoad: (view: Window) => void) {
  if (!view) {
    return Orvia.broadcast('snackbar', {
      text: translate('Your browser blocked the print window. Please allow pop-ups, or use another browser.'), timeout: TIME_TO_READ,
    })
  }
  view.document.write(`<!doctype html><meta http-equiv="Content-Security-Policy" content="script-src 'none'">${body}`)
  view.addEventListener('load', () => onLoad(view))
  view.document.close()
  // The file name that browsers suggest for a saved PDF.
  view.document.title = document.title
}

function printAndClose(view: Window) {
  view.addEventListener('afterprint', () => view.close())
  setTimeout(() => view.print(), 500)
}

export class PrinterService {
  constructor(private services: Services) {}

  async print(html: string, options?: { name?: string }) {
    const { printer } = await this.services.deviceService.ready
    await printer.print(html, options)
  }

  /** Pictures are printed, other documents go to the viewer that can print them. */
  async printDocument(
    { document: address, name }: { document: string, name?: string }, jobName: string, onPrinted?: () => void,
    onAndroid?: () => void, unsupportedMessage = '',
  ) {
    const extension = extensionOf(address)
    if (!extension) return Orvia.broadcast('snackbar', { text: unsupportedMessage })
    if (!IMAGE_EXTENSIONS.includes(extension)) return this.printNonImageDoc(address)
    if (Orvia.rootScope.isAndroid) onAndroid?.()
    try {
      await this.printImage(address, this.services.deviceService.isMobileApp ? jobName : name)
    } finally {
      onPrinted?.()
    }
  }

  async printImage(address: string, name?: string) {
    if (this.services.deviceService.isMobileApp) {
      return this.print(`<html><body><center>${picture(address, { width: WIDTH })}</center></body></html>`, { name })
    }
    const loader = picture(
      (printWindowLoaders as Record<string, string>)[THEME_CONSTANTS.APP_PORTAL] ?? printWindowLoaders.default,
      { id: 'print-loader', alt: translate('One moment please.') })
    printIn(openEmptyWindow(name, 'modal=yes'), `<center>${loader}</center>${picture(address, { style: ONE_SHEET })}`, (view) => {
      view.document.getElementById('print-loader')!.remove()
      const whole = view.document.images[0]!
      const shape = whole.naturalHeight / whole.naturalWidth
      if (shape > LONGEST_SHAPE) whole.outerHTML = onSheets(address, shape)
      printAndClose(view)
    })
  }

  async printCard(sides: string[]) {
    const pictures = this.createImages(sides)
    if (this.services.deviceService.isMobileApp) return this.print(`<html><body>${pictures}</body></html>`)
    printIn(openEmptyWindow(Orvia.rootScope.parentCompanyName, 'modal=yes'), pictures, printAndClose)
  }

  /** A card's two sides, one below the other. */
  createImages = (addresses: string[]) =>
    addresses.map((address) => picture(address, { width: WIDTH, height: 375 })).join('<br>')

  async printHtmlContent(html: string) {
    if (this.services.deviceService.isMobileApp) return this.print(`<html><body>${html}</body></html>`)
    printIn(openEmptyWindow('_blank', 'width=500,height=500'), html, (view) => view.print())
  }

  printNonImageDoc(address: string) { openAddress(address, '_system') }
}

declare module '../orvia' {
  interface Services { printerService: PrinterService }
}
Orvia.service('printerService', (services) => new PrinterService(services))
