/*
 * Serves the pages outside the app through which somebody gets into it: a portal, an
 * administration page and an identity view. Each key of `pages` is a path, and its function
 * returns the page as a string, mostly built by `outsidePage` from links that `into` makes. Such a
 * link carries its data in the app's own address, so nothing is kept here between two pages.
 */
import { OV_CONSTANTS } from '@/core/constants'
import { outsidePage } from '../outside_page'
import type { WayBack } from '../outside_page'
import type { Pages } from '../server'
import { newcomer } from '../world'
import { signedIn } from './accounts'
import { identityOf } from './registration'

const { admin_user_impersonate, velmont_saml_login, velmont_saml_logout } = OV_CONSTANTS.APIUrls.endpoints

/** A link from the portal to a path of the app. The phone app reads the path from the parameter "endpoint". */
const into = (path: string, text: string): WayBack => ({ text, to: `/#/${path}`, onPhone: `/back-to-app?endpoint=${path}` })

export const pages: Pages = {
  [velmont_saml_login]: ({ searchParams }, { members }) => {
    // Building the query with `URLSearchParams` escapes both values, and a missing one becomes an
    // empty string instead of the word "null".
    const wanted = new URLSearchParams({ next: searchParams.get('next') ?? '', params: searchParams.get('params') ?? '' })
    return outsidePage('Patient Portal', [
      into(`login/jwt/jwt-saml/?${wanted}`, 'Log in as Saul Amler'),
      members.some(({ email }) => email === newcomer.email)
        ? into(`login/jwt/jwt-rosa/?${wanted}`, 'Log in as Rosa Plain')
        : into(`register/?${new URLSearchParams({ ...newcomer, isSSOFlow: 'true' })}`, 'Log in as Rosa Plain, who has no account in the app yet'),
    ])
  },
  [velmont_saml_logout]: () => outsidePage('You are logged out of the Patient Portal', [into('', 'Back to the app')]),
  'back-to-app': () => outsidePage('Back to the app'),

  /** The app only takes over a session that comes from this page. */
  [`admin/${admin_user_impersonate.replace(/\/$/, '')}`]: (_, platform) => {
    // The `!` relies on a sample member with `is_admin_impersonation`; without one, the page fails
    // when the name is read.
    const member = platform.members.find(({ profile }) => profile.is_admin_impersonation)!
    const { data } = signedIn(platform, member).body as { data: object }
    // Encoded twice, so that one decoding on the way still leaves a single escaped value, and a
    // `&` or `#` in the JSON can't cut the address apart.
    const loginData = encodeURIComponent(encodeURIComponent(JSON.stringify(data)))
    return outsidePage('Administration', [into(`?loginData=${loginData}`, `Open the app as ${member.first_name} ${member.last_name}`)])
  },

  /** Replaces the app's identity view after `ORVIA_IDENTITY_VIEW_URL=/identity-view/ npm start`. */
  'identity-view': () => outsidePage('Identity Service', [], [['I am Rosa Plain', identityOf(newcomer)], ['I am somebody else', null]].map(
    ([text, identity]) => `<button onclick='parent.postMessage(${JSON.stringify({ identity })}, "*")'>${String(text)}</button>`).join('')),

  'auth-service/app-signin': () => JSON.stringify({ id_token: crypto.randomUUID() }),
}
