import {settings} from '../src/settings.ts'
import type {AssetStyle, ImageAsset} from './types.ts'

/** Covers and headers are for the discovery screens, cards for advertisements, posters for the large cards of the home pages. */
type PictureKind = 'series' | 'season' | 'episode' | 'mix' | 'host' | 'cover' | 'header' | 'card' | 'poster'

export const media = (path: string) => `${settings.publicUrl}/media/${path}`
export const picture = (kind: PictureKind, id: string, width: number) => `${settings.publicUrl}/art/${kind}/${id}/${width}.png`

/** The same picture in several widths. */
export const pictures = (kind: PictureKind, id: string, style: AssetStyle | null = null, widths = [400, 1400, 3000]): ImageAsset[] =>
  widths.map(width => ({url: picture(kind, id, width), width, height: width, source: 'hosted', style}))
