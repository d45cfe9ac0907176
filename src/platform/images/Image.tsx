import {Image as KitImage} from 'expo-image'
import type {ImageProps} from './contract'
import {useRetries} from './useRetries'

const addressOf = (source: ImageProps['source']) => (source && typeof source === 'object' && 'uri' in source ? source.uri : undefined)

/** The kit would keep the former picture until the new one is there. With a key it starts afresh. */
export function Image({placeholder, contentFit, onError, ...props}: ImageProps) {
  const address = addressOf(props.source)
  const {retry, onMissing} = useRetries(address)
  return (
    <KitImage
      {...props}
      key={retry}
      contentFit={contentFit}
      placeholder={placeholder}
      placeholderContentFit={contentFit}
      recyclingKey={address}
      onError={failure => {
        onMissing()
        onError?.(failure)
      }}
    />
  )
}
