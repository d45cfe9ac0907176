// In one file, or the lists that both cars share would be loaded with every start.
export {AndroidAutoTree} from './android_auto/AndroidAutoTree'
export {CarPlayRoot} from './carplay/CarPlayRoot'
