import NetInfo, {type NetInfoState} from '@react-native-community/netinfo'
import type {Connection, DeviceConnection} from './contract'

function toConnection({isConnected, type, details}: NetInfoState): Connection {
  const isKnown = type === 'wifi' || type === 'cellular' || type === 'none' || type === 'unknown'
  // Until Android has looked at the network, it reports an unknown one that is not connected.
  return {isConnected: type === 'unknown' ? null : isConnected, type: isKnown ? type : 'other', details}
}

export const connection: DeviceConnection = {
  watch(cb) {
    // Disables the library's own reachability check: it requests a URL of a third party, or only one of ours.
    NetInfo.configure({reachabilityShouldRun: () => false, useNativeReachability: false})
    return NetInfo.addEventListener(state => cb(toConnection(state)))
  },
  refresh: () => void NetInfo.refresh(),
  show: () => undefined,
}
