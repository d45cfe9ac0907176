import {useSyncExternalStore} from 'react'
import {phone} from '../phone/phone'
import {systemDialog} from '../systemDialog'
import {airplayDevice, PHONE, SPEAKER} from './airplayDevice'
import type {Airplay} from './contract'

const isConnected = () => phone.os === 'ios' && airplayDevice.state.route !== PHONE

export const airplay: Airplay = {
  useConnected: () => useSyncExternalStore(airplayDevice.onChange, isConnected),
  showRoutePicker() {
    if (phone.os !== 'ios') return
    const routes = [PHONE, SPEAKER].map(route => ({text: route, onPress: () => airplayDevice.set({route})}))
    systemDialog({title: 'AirPlay', buttons: [...routes, {text: 'Cancel'}]})
  },
}
