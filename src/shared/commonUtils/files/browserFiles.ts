/** The browser's own, as the page has kept them from the phone's plug-ins. */
export const { BrowserFileAPI = File, BrowserFileReader = FileReader } = window

declare global {
  interface Window { BrowserFileAPI?: typeof File, BrowserFileReader?: typeof FileReader }
}
