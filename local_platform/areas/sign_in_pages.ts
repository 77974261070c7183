import { OV_CONSTANTS } from '@/core/constants'
import type { Pages } from '../server'
import { signedIn } from './accounts'

const { admin_user_impersonate, velmont_saml_login, velmont_saml_logout } = OV_CONSTANTS.APIUrls.endpoints

const page = (title: string, ...content: string[]) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${title}</title>
<style>body { max-width: 36rem; margin: 3rem auto; padding: 0 1.5rem; font: 1.125rem/1.5 system-ui } a { display: block; margin: 1rem 0 }</style>
<h1>${title}</h1>${content.join('\n')}`

const link = (path: string, text: string) => `<a href="/#/${path}">${text}</a>`
/** The phone app closes its browser as soon as that comes to such an address. */
const forPhone = `<script>
if (self !== top) for (const link of document.links) link.href = link.href.replace('#/', 'back-to-app?endpoint=')
</script>`

/** What the patient portal knows of somebody who has no account here yet. */
const NEWCOMER = {
  first_name: 'Rosa', last_name: 'Plain', gender: 'F', date_of_birth: '1979-02-11', email: 'rosa.plain@sample.test',
  phone: '2025550171', isSSOFlow: 'true',
}

export const pages: Pages = {
  [velmont_saml_login]: ({ searchParams }, { members }) => {
    const wanted = new URLSearchParams({ next: searchParams.get('next') ?? '', params: searchParams.get('params') ?? '' })
    return page(
      'Patient Portal',
      link(`login/jwt/jwt-saml/?${wanted}`, 'Log in as Saul Amler'),
      members.some(({ email }) => email === NEWCOMER.email)
        ? link(`login/jwt/jwt-rosa/?${wanted}`, 'Log in as Rosa Plain')
        : link(`register/?${new URLSearchParams(NEWCOMER)}`, 'Log in as Rosa Plain, who has no account in the app yet'),
      forPhone)
  },
  [velmont_saml_logout]: () => page('You are logged out of the Patient Portal', link('', 'Back to the app'), forPhone),
  'back-to-app': () => page('Back to the app'),

  /** Only a member's session that comes from this very page is taken over. */
  [`admin/${admin_user_impersonate.replace(/\/$/, '')}`]: (_, platform) => {
    const { data } = signedIn(platform, platform.members[0]!).body as { data: object }
    const loginData = encodeURIComponent(encodeURIComponent(JSON.stringify(data)))
    return page('Administration', link(`?loginData=${loginData}`, 'Open the app as Ada Fenwick'))
  },

  'auth-service/app-signin': () => JSON.stringify({ id_token: crypto.randomUUID() }),
}
