/*
 * Supplies pictures and permissions in a browser. A picture is either a chosen file, given as an
 * object URL, or a drawing made on a canvas, given as a data URL. Both work as an image source
 * unchanged, so `convertFileSrc` can return its argument.
 */
import type { NativeShell } from '../../src/core/native/bridge'
import { ask, element } from './screen'

function choose(multiple: boolean) {
  const input = element('input', { type: 'file', accept: 'image/*', multiple })
  return new Promise<string[]>((resolve, reject) => {
    // An object URL ends with the document, so it can't be kept across a reload.
    input.addEventListener('change', () => resolve([...input.files!].map((file) => URL.createObjectURL(file))))
    // Without this, the promise would stay pending after the file dialog is dismissed.
    input.addEventListener('cancel', () => reject(new Error('cancelled')))
    input.click()
  })
}

function photograph() {
  const canvas = element('canvas', { width: 1200, height: 900 })
  const brush = canvas.getContext('2d')!
  const paint = (colour: string, ...box: [number, number, number, number]) => {
    brush.fillStyle = colour
    brush.fillRect(...box)
  }
  paint('#8a6f56', 0, 0, 1200, 900)
  paint('#ffffff', 150, 200, 900, 500)
  paint('#075565', 150, 200, 900, 120)
  brush.fillStyle = '#0f2b31'
  brush.font = '56px sans-serif'
  brush.fillText(new Date().toLocaleString(), 210, 520)
  return canvas.toDataURL('image/jpeg')
}

/**
 * Kept in memory only: after a reload `check` says false again for every name.
 */
const granted = new Set<string>()

export const pictures: Pick<NativeShell, 'camera' | 'imagePicker' | 'permissions' | 'webView'> = {
  camera: { getPicture: async ({ source }) => source === 'camera' ? photograph() : (await choose(false))[0]! },
  imagePicker: { getPictures: async ({ maximumImagesCount }) => (await choose(true)).slice(0, maximumImagesCount) },
  permissions: {
    check: async (name) => granted.has(name),
    async request(name) {
      const isAllowed = await ask('Permission', `Allow Orvia "${name}"?`, 'Allow', 'Deny') === 'Allow'
      if (isAllowed) granted.add(name)
      return isAllowed
    },
  },
  webView: { convertFileSrc: (path) => path },
}
