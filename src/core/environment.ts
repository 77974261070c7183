import environment from 'virtual:environment'

// HASH_SECRET_KEY is only for the password hash, so it is left out here.
const { HASH_SECRET_KEY: _secret, ...record } = environment
export type Environment = typeof record

const ADDRESSES = [
  'BASE_API_URL', 'NPS_V2_BASE_API_URL', 'TOKEN_SERVICE_BASE_URL', 'REFERRER_DOMAIN', 'AUTH_SERVICE_URL', 'GEOCODER_URL',
  'GRAPHQL_URL', 'PSS_GRAPHQL_URL', 'REM_SERVICE_BASE_URL', 'FHIR_GRAPHQL_URL', 'CONFIG_GRAPHQL_URL',
  'DODIRU_CONNECT_URL', 'IDENTITY_VIEW_URL', 'LIFEWORKS_RETURN_URL', 'QUENBY_SIGN_IN_URL',
] as const

/** Addresses of the services, and keys of outside ones. An address may be relative to the page. */
export const configConstant: Readonly<Environment> = {
  ...record,
  ...Object.fromEntries(ADDRESSES.map((key) => [key, record[key] && new URL(record[key], location.origin).href])),
  WEB_APP_DOMAIN: record.WEB_APP_DOMAIN || location.host,
}

/** Address of the app in the browser, also for links from the phone app. */
export const webPortal = configConstant.WEB_APP_DOMAIN === location.host
  ? location.origin + location.pathname.replace(/\/[^/]*$/, '') : `https://${configConstant.WEB_APP_DOMAIN}`
