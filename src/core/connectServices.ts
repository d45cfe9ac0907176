import {backendConfig, GRAPHQL_ENDPOINT, IDENTITY_POOL_ENDPOINT, REST_ENDPOINT, SERVICES_URL, USER_POOL_ENDPOINT} from '#/core/env'
import {network} from '#/platform/network/network'
import {services} from '#/platform/services'
import {userPool} from '#/platform/userPool/userPool'

/** Tells the platform layer where the hosted services are. Comes before everything that asks them. */
export function connectServices() {
  services.configure({url: SERVICES_URL})
  network.configure({addresses: [REST_ENDPOINT, GRAPHQL_ENDPOINT]})
  userPool.configure({
    userPoolId: backendConfig.aws_user_pools_id,
    userPoolWebClientId: backendConfig.aws_user_pools_web_client_id,
    identityPoolId: backendConfig.aws_cognito_identity_pool_id,
    userPoolEndpoint: USER_POOL_ENDPOINT,
    identityPoolEndpoint: IDENTITY_POOL_ENDPOINT,
  })
}
