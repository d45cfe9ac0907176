import {
  GRAPHQL_ENDPOINT,
  IDENTITY_POOL_ENDPOINT,
  IDENTITY_POOL_ID,
  REST_ENDPOINT,
  SERVICES_URL,
  USER_POOL_CLIENT_ID,
  USER_POOL_ENDPOINT,
  USER_POOL_ID,
} from '#/core/env'
import {network} from '#/platform/network/network'
import {services} from '#/platform/services'
import {userPool} from '#/platform/userPool/userPool'

/** Configures the URLs and IDs of the hosted services. Must run before the first request. */
export function connectServices() {
  services.configure({url: SERVICES_URL})
  network.configure({addresses: [REST_ENDPOINT, GRAPHQL_ENDPOINT]})
  userPool.configure({
    userPoolId: USER_POOL_ID,
    userPoolWebClientId: USER_POOL_CLIENT_ID,
    identityPoolId: IDENTITY_POOL_ID,
    userPoolEndpoint: USER_POOL_ENDPOINT,
    identityPoolEndpoint: IDENTITY_POOL_ENDPOINT,
  })
}
