import type {Edge} from 'react-native-safe-area-context'
import {phone} from '#/platform/phone/phone'

/** On Android the whole application stands clear of the system's bars already. */
export const screenEdges: Edge[] = phone.os === 'ios' ? ['top', 'bottom'] : []
