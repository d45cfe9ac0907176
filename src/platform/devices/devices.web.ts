import {linksDevice} from '../links/linksDevice'
import {networkDevice} from '../network/networkDevice'
import {notificationsDevice} from '../notifications/notificationsDevice'
import {phoneDevice} from '../phone/phoneDevice'
import type {Devices} from './contract'

export const devices: Devices | null = {phone: phoneDevice, network: networkDevice, links: linksDevice, notifications: notificationsDevice}
