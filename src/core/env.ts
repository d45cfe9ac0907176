// Build settings. Every `process.env.NAME` is written out in full, because the bundler inlines only that form.

export const ENV_NAME = process.env.EXPO_PUBLIC_ENV_NAME ?? ''
export const AUTOMATION_HEADER = process.env.EXPO_PUBLIC_AUTOMATION_HEADER ?? 'none'

// Versions in storage keys: after a change, data stored under the old key is ignored.
export const CONFIG_STORE_KEY_VERSION = process.env.EXPO_PUBLIC_CONFIG_STORE_KEY_VERSION ?? ''
export const REGIONINFO_STORE_KEY_VERSION = process.env.EXPO_PUBLIC_REGIONINFO_STORE_KEY_VERSION ?? ''
export const SEARCH_HISTORY_ASYNC_STORAGE_VERSION = process.env.EXPO_PUBLIC_SEARCH_HISTORY_ASYNC_STORAGE_VERSION ?? ''
export const DOWNLOADS_ASYNC_STORAGE_VERSION = process.env.EXPO_PUBLIC_DOWNLOADS_ASYNC_STORAGE_VERSION ?? ''

// URLs. An empty one means the hosted service's default, where it has one.
export const GRAPHQL_ENDPOINT = process.env.EXPO_PUBLIC_GRAPHQL_ENDPOINT ?? ''
export const USER_POOL_ENDPOINT = process.env.EXPO_PUBLIC_USER_POOL_ENDPOINT ?? ''
export const IDENTITY_POOL_ENDPOINT = process.env.EXPO_PUBLIC_IDENTITY_POOL_ENDPOINT ?? ''
export const REST_ENDPOINT = process.env.EXPO_PUBLIC_REST_ENDPOINT ?? ''
export const STATIC_CONFIG_ENDPOINT = process.env.EXPO_PUBLIC_STATIC_CONFIG_ENDPOINT ?? ''
export const REGION_ENDPOINT = process.env.EXPO_PUBLIC_REGION_ENDPOINT ?? ''
export const SEARCH_ENDPOINT = process.env.EXPO_PUBLIC_SEARCH_ENDPOINT ?? ''
export const IMAGE_ENDPOINT = process.env.EXPO_PUBLIC_IMAGE_ENDPOINT || 'https://res.cloudinary.com'
export const SERVICES_URL = process.env.EXPO_PUBLIC_SERVICES_URL ?? ''
/** The publisher's web site: legal pages, help, and the pages that shared links open on a computer. */
export const WEB_SITE_URL = process.env.EXPO_PUBLIC_WEB_SITE_URL ?? ''

// Accounts
export const USER_POOL_ID = process.env.EXPO_PUBLIC_USER_POOL_ID ?? ''
export const USER_POOL_CLIENT_ID = process.env.EXPO_PUBLIC_USER_POOL_CLIENT_ID ?? ''
export const IDENTITY_POOL_ID = process.env.EXPO_PUBLIC_IDENTITY_POOL_ID ?? ''
export const GOOGLE_SIGNIN_IOS_CLIENT_ID = process.env.EXPO_PUBLIC_GOOGLE_SIGNIN_IOS_CLIENT_ID ?? ''
export const GOOGLE_SIGNIN_ANDROID_CLIENT_ID = process.env.EXPO_PUBLIC_GOOGLE_SIGNIN_ANDROID_CLIENT_ID ?? ''
export const GOOGLE_SIGNIN_WEB_CLIENT_ID = process.env.EXPO_PUBLIC_GOOGLE_SIGNIN_WEB_CLIENT_ID ?? ''
export const APPLE_AUTH_CLIENT_ID = process.env.EXPO_PUBLIC_APPLE_AUTH_CLIENT_ID ?? ''
export const APPLE_AUTH_REDIRECT_URI = process.env.EXPO_PUBLIC_APPLE_AUTH_REDIRECT_URI ?? ''
export const AMAZON_CLIENT_ID = process.env.EXPO_PUBLIC_AMAZON_CLIENT_ID ?? ''
export const AMAZON_REDIRECT_URI = process.env.EXPO_PUBLIC_AMAZON_REDIRECT_URI ?? ''
/** Comma-separated allowlist of the redirect URIs that may receive a user's authorization code when a voice assistant is linked. */
export const ALEXA_REDIRECT_URIS = process.env.EXPO_PUBLIC_ALEXA_REDIRECT_URIS ?? ''

// Keys and identifiers of outside services
export const REST_API_KEY = process.env.EXPO_PUBLIC_REST_API_KEY ?? ''
export const ALGOLIA_APPLICATION_ID = process.env.EXPO_PUBLIC_ALGOLIA_APPLICATION_ID ?? ''
export const ALGOLIA_API_KEY = process.env.EXPO_PUBLIC_ALGOLIA_API_KEY ?? ''
export const ALGOLIA_QUERY_SUGGESTIONS_API_KEY = process.env.EXPO_PUBLIC_ALGOLIA_QUERY_SUGGESTIONS_API_KEY ?? ''
export const AMPLITUDE_API_KEY = process.env.EXPO_PUBLIC_AMPLITUDE_API_KEY ?? ''
export const PENTHERA_PUBLIC_KEY = process.env.EXPO_PUBLIC_PENTHERA_PUBLIC_KEY ?? ''
export const PENTHERA_PRIVATE_KEY = process.env.EXPO_PUBLIC_PENTHERA_PRIVATE_KEY ?? ''
export const PENTHERA_BACKPLANE_URL = process.env.EXPO_PUBLIC_PENTHERA_BACKPLANE_URL ?? ''
export const ONETRUST_STORAGE_LOCATION = process.env.EXPO_PUBLIC_ONETRUST_STORAGE_LOCATION ?? ''
export const ONETRUST_DOMAIN_IDENTIFIER_IOS = process.env.EXPO_PUBLIC_ONETRUST_DOMAIN_IDENTIFIER_IOS ?? ''
export const ONETRUST_DOMAIN_IDENTIFIER_ANDROID = process.env.EXPO_PUBLIC_ONETRUST_DOMAIN_IDENTIFIER_ANDROID ?? ''
export const MUX_ENV_KEY = process.env.EXPO_PUBLIC_MUX_ENV_KEY ?? ''

// Stores, sharing, developer menu
export const APPLE_APP_ID = process.env.EXPO_PUBLIC_APPLE_APP_ID ?? ''
export const GOOGLE_PACKAGE_NAME = process.env.EXPO_PUBLIC_GOOGLE_PACKAGE_NAME ?? ''
export const FACEBOOK_APP_ID_IOS = process.env.EXPO_PUBLIC_FACEBOOK_APP_ID_IOS ?? ''
export const FACEBOOK_APP_ID_GOOGLE = process.env.EXPO_PUBLIC_FACEBOOK_APP_ID_GOOGLE ?? ''
export const ENABLE_DEV_MENU = process.env.EXPO_PUBLIC_ENABLE_DEV_MENU ?? ''

/** True in a build for automated tests: controls aren't grouped for accessibility, and the forced-offline notice doesn't show at startup. */
export const isAutomation = AUTOMATION_HEADER !== 'none'
