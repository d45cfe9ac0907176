import {type CSSProperties, useEffect, useEffectEvent, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {localPath} from '../files/localPath'
import {resolveLocal} from '../files/objectUrls'
import type {ImageProps} from './contract'

function addressOf(source: ImageProps['source']): string | undefined {
  if (typeof source === 'string') return source
  return source && typeof source === 'object' && 'uri' in source ? source.uri : undefined
}

/** A plain `<img>`: lists render dozens of them, and expo-image would render two for each, for transitions that we don't use. */
export function Image({source, ...props}: ImageProps) {
  const address = addressOf(source)
  return address && localPath(address) ? <StoredImage {...props} address={address} /> : <Picture {...props} address={address} />
}

type PictureProps = Omit<ImageProps, 'source'> & {address: string | undefined}

function Picture({
  address,
  placeholder,
  contentFit = 'cover',
  tintColor,
  onLoad,
  onError,
  onLoadEnd,
  accessibilityLabel,
  style,
  testID,
  accessible,
  eager = false,
}: PictureProps) {
  const tint: CSSProperties | undefined = tintColor
    ? {...fill, backgroundColor: tintColor, mask: `url("${address}") center / ${contentFit === 'cover' ? 'cover' : 'contain'} no-repeat`}
    : undefined
  const substitute = addressOf(placeholder)
  return (
    <View style={[styles.frame, style]} testID={testID} accessible={accessible}>
      {/* Keyed by URL, so that the previous image never shows in place of the next one. */}
      {substitute && <div key={`instead of ${address}`} style={{...fill, background: `url("${substitute}") center / ${contentFit} no-repeat`}} />}
      {address && (
        <img
          key={address}
          src={address}
          alt={accessibilityLabel ?? ''}
          loading={eager ? 'eager' : 'lazy'}
          draggable={false}
          style={{...fill, objectFit: contentFit, opacity: tint && 0}}
          onLoad={({currentTarget: {previousElementSibling: previousElement, currentSrc: url, naturalWidth: width, naturalHeight: height}}) => {
            if (previousElement instanceof HTMLElement) previousElement.style.display = 'none' // the image may be transparent
            onLoad?.({source: {url, width, height, mediaType: null}, cacheType: 'none'})
            onLoadEnd?.()
          }}
          onError={({currentTarget: {style: imageStyle}}) => {
            imageStyle.visibility = 'hidden' // hides the browser's icon for a broken image
            onError?.({error: `Failed to load image from url: ${address}`})
            onLoadEnd?.()
          }}
        />
      )}
      {address && tint && <div style={tint} />}
    </View>
  )
}

function StoredImage({address, ...props}: PictureProps & {address: string}) {
  const [resolvedUrl, setResolvedUrl] = useState<string>()
  const fail = useEffectEvent((failure: unknown) => {
    props.onError?.({error: String(failure)})
    props.onLoadEnd?.()
  })
  useEffect(() => ifStillMounted(resolveLocal(address), setResolvedUrl, fail), [address])
  return <Picture {...props} address={resolvedUrl} />
}

const fill: CSSProperties = {position: 'absolute', width: '100%', height: '100%'}
const styles = StyleSheet.create({frame: {overflow: 'hidden'}})
