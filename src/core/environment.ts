import environment from 'virtual:environment'

// The key of the password hash is nobody's but the hash's own.
const { HASH_SECRET_KEY: _secret, ...record } = environment
export type Environment = typeof record

const ADDRESSES = [
  'BASE_API_URL', 'NPS_V2_BASE_API_URL', 'TOKEN_SERVICE_BASE_URL', 'REFERRER_DOMAIN', 'AUTH_SERVICE_URL', 'GEOCODER_URL',
  'GRAPHQL_URL', 'PSS_GRAPHQL_URL', 'REM_SERVICE_BASE_URL', 'FHIR_GRAPHQL_URL', 'CONFIG_GRAPHQL_URL',
  'DODIRU_CONNECT_URL', 'IDENTITY_VIEW_URL', 'LIFEWORKS_RETURN_URL', 'QUENBY_SIGN_IN_URL',
] as const

/** Where the services are and which outside keys this build uses. An address may be relative to the page. */
export const configConstant: Readonly<Environment> = {
  ...record,
  ...Object.fromEntries(ADDRESSES.map((key) => [key, record[key] && new URL(record[key], location.origin).href])),
  WEB_APP_DOMAIN: record.WEB_APP_DOMAIN || location.host,
}

/** The app in the browser. From outside, the phone's own pages have no address. */
export const webPortal = configConstant.WEB_APP_DOMAIN === location.host
  ? location.origin + location.pathname.replace(/\/[^/]*$/, '') : `https://${configConstant.WEB_APP_DOMAIN}`
