import {Image as ExpoImage} from 'expo-image'
import {useEffect, useEffectEvent, useState} from 'react'
import {localPath} from '../files/localPath'
import {resolveLocal} from '../files/objectUrls'
import type {ImageProps} from './contract'

function addressOf(source: ImageProps['source']): string | undefined {
  if (typeof source === 'string') return source
  return source && typeof source === 'object' && 'uri' in source ? source.uri : undefined
}

export function Image(props: ImageProps) {
  const address = addressOf(props.source)
  return address && localPath(address) ? <StoredImage {...props} address={address} /> : <ExpoImage {...props} />
}

function StoredImage({address, ...props}: ImageProps & {address: string}) {
  const [opened, setOpened] = useState<string | null>(null)
  const fail = useEffectEvent((failure: unknown) => {
    props.onError?.({error: String(failure)})
    props.onLoadEnd?.()
  })
  useEffect(() => {
    let wanted = true
    resolveLocal(address).then(
      found => wanted && setOpened(found),
      failure => wanted && fail(failure),
    )
    return () => {
      wanted = false
    }
  }, [address])
  return <ExpoImage {...props} source={opened} />
}
