import {EVENTS} from '#/core/analytics/events'
import {trackEvent} from '#/core/analytics/track'
import {showConsentPage} from '#/core/consent/consent'
import {REST_ENDPOINT} from '#/core/env'
import {OFFLINE_BUFFER_TIMEOUT} from '#/core/timeout'
import {useAppSelector} from '#/data/store/hooks'
import {devices} from '#/platform/devices/devices'
import {marketing} from '#/platform/marketing/marketing'
import {useConfigManager} from '#/shell/startup/useConfigManager'
import {useNetwork} from '#/shell/startup/useNetwork'
import {Button, Facts} from './Facts'

/** The network as the application judges it. */
export function Network() {
  useNetwork({reachabilityUrl: REST_ENDPOINT, offlineBufferDuration: OFFLINE_BUFFER_TIMEOUT})
  const {isOffline, isOfflineBuffered, networkType} = useAppSelector(state => state.netInfo)
  return (
    <Facts title="Network" facts={{type: networkType, reported: isOffline ? 'offline' : 'online', shown: isOfflineBuffered ? 'offline' : 'online'}}>
      <Button name="Report a loss" onPress={() => devices?.network.set({connection: 'none'})} />
      <Button name="Report its end" onPress={() => devices?.network.set({connection: 'wifi'})} />
    </Facts>
  )
}

/** The configuration in force: the built-in one, the last stored one, and what came from the server. */
export function Configuration() {
  useConfigManager()
  return <Facts title="Configuration" facts={useAppSelector(state => state.config)} />
}

const everyKind = {object_label: 'text', item_count: 3, is_plus: false, shows: ['Kiln', 'Small Hours'], place: {row: 1}, nothing: null, empty: ''}

/** Analytics, marketing and monitoring, and the listener's consent to them. */
export function Reports() {
  return (
    <Facts title="Reports" facts={{}}>
      <Button name="Send an event" onPress={() => trackEvent(EVENTS.ITEM_SELECTED, everyKind)} />
      <Button name="Send to marketing" onPress={() => marketing.logCustomEvent('Gallery', {})} />
      <Button name="Choose consent" onPress={showConsentPage} />
    </Facts>
  )
}
