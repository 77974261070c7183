/** The browser's own classes, kept by `index.html` because the phone's plug-ins replace them. */
export const { BrowserFileAPI = File, BrowserFileReader = FileReader } = window

declare global {
  interface Window { BrowserFileAPI?: typeof File, BrowserFileReader?: typeof FileReader }
}
