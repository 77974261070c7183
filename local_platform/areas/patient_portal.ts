/*
 * Plays the patient portal, both as the calls that check, refresh and drop a link and as the pages
 * that a member visits. The link sits in the member's profile, where `linkOf` finds it. Linking
 * starts at the connect page, passes through `linked`, which stores the link and completes the
 * to-do, and ends with a redirect into the app. Disconnecting removes the access token alone, so a
 * later link can keep its relationship ID.
 */
import { OV_CONSTANTS } from '@/core/constants'
import type { ExternalService } from '@/modules/settings/profile/memberProfile'
import { linkedPortal } from '../members'
import type { SampleMember } from '../members'
import { outsidePage } from '../outside_page'
import { Refusal, Whole } from '../platform'
import type { Handlers, Platform } from '../platform'
import { decrypted } from '../secrets'
import type { Pages } from '../server'
import { completeTodo, reopenTodo } from './onboarding'

/**
 * Gives undefined for a member who has never linked, so callers use optional access or check
 * first.
 */
const linkOf = ({ profile }: SampleMember): ExternalService | undefined => profile.external_service_ids?.[OV_CONSTANTS.MYCHART]

export const patientPortal: Handlers = {
  'mychart.status_check': {
    // Refuses just those members whose portal is 'lost' and who hold no token. Once they link
    // again, the same check passes.
    POST: ({ member }) => { if (member.portals === 'lost' && !linkOf(member)?.access_token) throw new Refusal(400, {}) },
  },
  'mychart.refresh_access_token': {
    POST: ({ member }) => {
      const link = linkOf(member)
      // A disconnected link still exists but has no token, so the token is what gets tested, not
      // the link.
      if (!link?.access_token) throw new Refusal(400, { detail: 'The account is not linked.' })
      const { access_token, access_token_expiry } = linkedPortal(link.relationship_id!, 600)
      // Changes the kept link and returns it. Just the token and its expiry are copied, leaving
      // the link's other fields as they were.
      return Object.assign(link, { access_token, access_token_expiry })
    },
  },
  disconnect_mychart: {
    POST: (asked) => {
      // The rest of the link stays, above all `relationship_id`, which `keepLink` uses again. For
      // a member without a link this does nothing.
      delete linkOf(asked.member)?.access_token
      reopenTodo(asked, OV_CONSTANTS.CONNECT_TO_MYCHART)
    },
  },
}

/** Links the portal's account to the app's, before the member returns to the app. */
function keepLink(platform: Platform, encryptedToken: string) {
  const member = platform.tokens.get(decrypted(encryptedToken) ?? '')
  // With no member for the token nothing is linked, yet the caller still redirects to the app.
  if (!member) return
  completeTodo({ member, platform }, OV_CONSTANTS.CONNECT_TO_MYCHART)
  // An earlier relationship ID is kept, and 'R-204' is used for a first link. The whole record is
  // replaced, with this link as its one entry.
  member.profile.external_service_ids = { [OV_CONSTANTS.MYCHART]: linkedPortal(linkOf(member)?.relationship_id ?? 'R-204', 600) }
}

function connect({ searchParams }: URL) {
  // The app packs its token and return address into `state` as JSON. A missing `state` falls back
  // to the app's start page.
  const { auth_token = '', url = '/#/' } = JSON.parse(searchParams.get('state') ?? '{}') as { auth_token?: string, url?: string }
  // Drops scheme and host, so the way back is a path on the site that serves this page.
  const app = url.replace(/^https?:\/\/[^/]+/, '')
  const linked = (to: string) => `/patient-portal/linked?${new URLSearchParams({ token: auth_token, to })}`
  const failed = (error: object) => `${app}&${new URLSearchParams({ myChartError: JSON.stringify(error) })}`
  // On a phone the way back goes through another path: '/#/home' becomes '/back-to-app#/home'. The
  // two failures skip `linked`, so they change nothing and just hand the app an error to show.
  return outsidePage('Patient Portal', [
    { text: 'Log in and link my account', to: linked(app), onPhone: linked(app.replace('/#', '/back-to-app#')) },
    { text: 'Log in as somebody with another birthday', to: failed({ demographic_error: true }) },
    { text: 'Fail to log in', to: failed({ error: true }) },
  ])
}

/** A page of the portal inside the app, which signs the member in by cookies. */
const tile = ({ searchParams }: URL) => outsidePage(`Patient Portal: ${searchParams.get('mode')}`, [], `<dl></dl><script>
for (const cookie of document.cookie.split('; ').filter((one) => /^(ssotoken|relationshipid)=/i.test(one))) {
  document.querySelector('dl').append(Object.assign(document.createElement('dd'), { textContent: cookie }))
}
</script>`)

export const pages: Pages = {
  'patient-portal/': (address, platform) => {
    const { pathname, searchParams } = address
    // The rest of the path names the page, with or without a final slash. An empty rest is shown
    // as 'Home'.
    const page = pathname.slice('/patient-portal/'.length).replace(/\/$/, '')
    if (page === 'connect') return connect(address)
    if (page === 'inside.asp') return tile(address)
    if (page === 'linked') {
      // The link has to be stored before the redirect, since the app may check it as soon as it
      // opens.
      keepLink(platform, searchParams.get('token') ?? '')
      return new Whole('', 302, { 'Content-Type': 'text/html', Location: searchParams.get('to')! })
    }
    if (page === 'Home/Logout') return outsidePage('You are logged out of the Patient Portal')
    return outsidePage(`Patient Portal: ${page || 'Home'}`, [{ text: 'Back to the app', to: '/#/' }])
  },
  /** The app's own site, which the phone opens in a browser. */
  'web-app/': () => outsidePage('Orvia'),
  /** Pages of the client's partners. A click closes one that has opened in a new tab. */
  'partner/': ({ pathname }) => outsidePage(
    decodeURIComponent(pathname.split('/')[2] ?? ''), [{ text: 'Back to the app', to: '/#/' }], '<script>onclick = () => close()</script>',
  ),
}
