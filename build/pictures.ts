import type { Plugin } from 'vite'
import { fine, inside } from './icons.ts'
import { pictureIcons } from './picture_icons.ts'

const INK = '#0f2b31'

/** A thing in the manner of the look: a fine outline, white inside. Its disc is the page's, in the colour of the area. */
export const drawPicture = (icon: string, ink = INK) => '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256">'
  + `<g fill="#fff">${inside(icon).join('')}</g><g fill="${ink}">${fine(icon).join('')}</g></svg>`

/** Draws the app's pictures from the icon package: while developing when they are asked for, else into the build. */
export function pictures(): Plugin {
  return {
    name: 'pictures',
    configureServer({ config, middlewares }) {
      middlewares.use((request, answer, next) => {
        const icon = pictureIcons[request.url!.slice(config.base.length).split('?')[0]!]
        if (!icon) return next()
        answer.setHeader('Content-Type', 'image/svg+xml')
        answer.end(drawPicture(icon))
      })
    },
    generateBundle() {
      for (const [fileName, icon] of Object.entries(pictureIcons)) {
        this.emitFile({ type: 'asset', fileName, source: drawPicture(icon) })
      }
    },
  }
}
