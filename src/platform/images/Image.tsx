import {Image as KitImage} from 'expo-image'
import type {ComponentType} from 'react'
import type {ImageProps} from './contract'

export const Image: ComponentType<ImageProps> = KitImage
