export { addGoogleAPIScript } from './addGoogleAPIScript'
export { getVideoData } from './getVideoData'
export { getVideoId } from './getVideoId'
export { modifyDescription } from './modifyDescription'
