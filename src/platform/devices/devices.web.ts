import {airplayDevice} from '../airplay/airplayDevice'
import {autoDevice, installAndroidAuto} from '../androidAuto/browseTree'
import {carPlayDevice, installCarPlay} from '../carplay/headUnit'
import {downloadsDevice} from '../downloadEngine/downloadsDevice'
import {linksDevice} from '../links/linksDevice'
import {installNetwork, networkDevice} from '../network/networkDevice'
import {notificationsDevice} from '../notifications/notificationsDevice'
import {phoneDevice} from '../phone/phoneDevice'
import {playerDevice} from '../player/playerDevice'
import type {Devices} from './contract'

export const devices: Omit<Devices, 'cast'> | null = {
  phone: phoneDevice,
  network: networkDevice,
  links: linksDevice,
  notifications: notificationsDevice,
  player: playerDevice,
  downloads: downloadsDevice,
  airplay: airplayDevice,
  carplay: carPlayDevice,
  auto: autoDevice,
}

installCarPlay()
installAndroidAuto()
installNetwork()
