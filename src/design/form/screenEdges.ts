import type {Edge} from 'react-native-safe-area-context'
import {phone} from '#/platform/phone/phone'

/** On Android the whole app is already inset from the system bars. */
export const screenEdges: Edge[] = phone.os === 'ios' ? ['top', 'bottom'] : []
