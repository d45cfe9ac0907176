import NetInfo, {type NetInfoState} from '@react-native-community/netinfo'
import type {Network, Report} from './contract'
import {firstDetermined} from './firstDetermined'
import {ping} from './ping'

function toReport({isConnected, isInternetReachable, type, details}: NetInfoState): Report {
  const known = type === 'wifi' || type === 'cellular' || type === 'none' || type === 'unknown'
  // An undecided connection is not a lost one; then reachability is unknown as well.
  return {isConnected: isConnected ?? true, isInternetReachable: isInternetReachable ?? null, type: known ? type : 'other', details}
}

const onReport: Network['onReport'] = cb => NetInfo.addEventListener(state => cb(toReport(state)))

export const network: Network = {
  // Without an address of ours, and with native reachability, the library would ask a third party.
  configure: ({reachabilityUrl}) =>
    NetInfo.configure({reachabilityUrl, reachabilityMethod: 'GET', reachabilityTest: async () => true, useNativeReachability: false}),
  fetchState: () => firstDetermined(onReport),
  onReport,
  refresh: () => void NetInfo.refresh(),
  ping,
}
