import {Alert} from 'react-native'
import {phone} from '../phone/phone'
import type {Alerts} from './contract'
import {showOnce} from './showOnce'

const show: Alerts['show'] = (title, message, buttons) => Alert.alert(title, message, buttons)

/** On Android a new alert replaces the open one; on iOS they would pile up. */
export const alerts: Alerts = {show: phone.os === 'ios' ? showOnce(show) : show}
