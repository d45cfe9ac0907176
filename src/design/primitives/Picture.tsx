import {useRef, useState} from 'react'
import {useRetry} from '#/data/hooks/useRetry'
import type {ImageProps} from '#/platform/images/contract'
import {Image} from '#/platform/images/Image'

const getUri = (source: ImageProps['source']) => (source && typeof source === 'object' && 'uri' in source ? source.uri : source)

/** The platform's image view, which retries images that failed to load. Every image in the app uses it. */
export function Picture({onLoad, onError, onLoadEnd, ...props}: ImageProps) {
  const uri = getUri(props.source)
  const [failedUri, setFailedUri] = useState<typeof uri>()
  const [attempt, setAttempt] = useState(0)
  const onAttemptEnd = useRef<() => void>(undefined)
  const retry = () =>
    new Promise<void>(resolve => {
      onAttemptEnd.current = resolve
      setAttempt(attempt + 1)
    })
  return (
    <>
      <Image
        {...props}
        // After an error the native view does not load the same URI again, so it is remounted.
        key={attempt}
        onLoad={event => {
          setFailedUri(undefined)
          onLoad?.(event)
        }}
        onError={event => {
          setFailedUri(uri)
          onError?.(event)
        }}
        onLoadEnd={() => {
          onAttemptEnd.current?.()
          onLoadEnd?.()
        }}
      />
      {failedUri !== undefined && failedUri === uri && <Retry retry={retry} />}
    </>
  )
}

/** A separate component, so that images that load without an error don't pay for the hook. */
function Retry({retry}: {retry: () => Promise<void>}) {
  useRetry(true, retry)
  return null
}
