import {Platform} from 'react-native'
import {downloadEngine} from '../downloadEngine/downloadEngine'
import type {TrackRequest} from './contract'

/** Stored files come as plain paths, as "file://" URLs or as URLs of the download engine. */
function nativeAddress(url: string): string {
  const {playbackServer} = downloadEngine
  const path = url.startsWith(`${playbackServer}/`) ? url.slice(playbackServer.length) : url.replace(/^file:\/\/+/, '/')
  return path.startsWith('/') ? `file://${path}` : url
}

/** The lock screen of iOS only shows pictures from the web. Without one, it shows the picture in the file. */
function artworkOf(image: string): string | undefined {
  if (!image || (Platform.OS === 'ios' && !/^https?:/.test(image))) return undefined
  return nativeAddress(image)
}

export type NativeSource = {
  uri: string
  headers: Record<string, string>
  contentType: 'hls' | 'auto'
  metadata: {title: string; artist: string; artwork?: string}
}

export const isSameAddress = (one: unknown, other?: NativeSource) => Boolean(other) && (one as NativeSource | null)?.uri === other?.uri

export const nativeSource = ({url, title, subtitle, image, mime, headers}: Omit<TrackRequest, 'id' | 'metadataString'>): NativeSource => ({
  uri: nativeAddress(url),
  headers,
  contentType: /mpegurl/i.test(mime) ? 'hls' : 'auto',
  metadata: {title, artist: subtitle, artwork: artworkOf(image)},
})
