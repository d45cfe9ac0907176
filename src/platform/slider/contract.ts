export type {SliderProps} from '@react-native-community/slider'
