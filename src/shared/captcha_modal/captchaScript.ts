/**
 * Loads the captcha script on demand and hands out its service. Calls share one promise in
 * `arriving`, so a dialog that opens during or after the load adds no second script tag.
 */
export const CAPTCHA_SCRIPT = 'https://www.google.com/recaptcha/api.js?render=explicit&hl=en'

interface CaptchaOptions {
  sitekey: string
  callback(token: string): void
  'expired-callback'(): void
}
interface CaptchaService { ready(run: () => void): void, render(place: HTMLElement, options: CaptchaOptions): void }
declare global {
  interface Window { grecaptcha?: CaptchaService }
}

let arriving: Promise<CaptchaService> | undefined

/** Fetches the script at its first use. After a failure the next dialog tries again. */
export function loadCaptcha(): Promise<CaptchaService> {
  arriving ??= new Promise<CaptchaService>((resolve, reject) => {
    const script = document.createElement('script')
    script.src = CAPTCHA_SCRIPT
    script.onload = () => window.grecaptcha!.ready(() => resolve(window.grecaptcha!))
    script.onerror = () => {
      script.remove()
      // Left in place, the rejected promise would be returned to every later call.
      arriving = undefined
      reject(new Error('The captcha script did not arrive.'))
    }
    document.head.append(script)
  })
  return arriving
}
