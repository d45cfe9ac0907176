import type {VideoSource} from 'expo-video'
import {downloadEngine} from '../downloadEngine/downloadEngine'
import type {TrackRequest} from './contract'

/** Stored files come as plain paths, as "file://" URLs or as URLs of the download engine. */
function nativeAddress(url: string): string {
  const {playbackServer} = downloadEngine
  const path = url.startsWith(`${playbackServer}/`) ? url.slice(playbackServer.length) : url.replace(/^file:\/\/+/, '/')
  return path.startsWith('/') ? `file://${path}` : url
}

export const nativeSource = ({url, title, subtitle, image, mime, headers}: Omit<TrackRequest, 'id' | 'metadataString'>): VideoSource => ({
  uri: nativeAddress(url),
  headers,
  contentType: /mpegurl/i.test(mime) ? 'hls' : 'auto',
  metadata: {title, artist: subtitle, artwork: image ? nativeAddress(image) : undefined},
})
