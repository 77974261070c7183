import type { Plugin } from 'vite'
import { fine, inside } from './icons.ts'
import { pictureIcons } from './picture_icons.ts'

const INK = '#0f2b31'

/** A picture of one icon: a fine outline, white inside. The coloured disc behind it comes from the page's style. */
export const drawPicture = (icon: string, ink = INK) => '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256">'
  + `<g fill="#fff">${inside(icon).join('')}</g><g fill="${ink}">${fine(icon).join('')}</g></svg>`

/** Draws the app's pictures from the icon package: on request in the dev server, into the output of a build. */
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
