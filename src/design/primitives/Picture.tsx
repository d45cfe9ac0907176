import {useRef, useState} from 'react'
import {useRetry} from '#/data/hooks/useRetry'
import type {ImageProps} from '#/platform/images/contract'
import {Image} from '#/platform/images/Image'

const addressOf = (source: ImageProps['source']) => (source && typeof source === 'object' && 'uri' in source ? source.uri : source)

/** The platform's image view, for every picture in the application. One that could not be loaded is asked for again by itself. */
export function Picture({onLoad, onError, onLoadEnd, ...props}: ImageProps) {
  const address = addressOf(props.source)
  const [missing, setMissing] = useState<typeof address>()
  const [attempt, setAttempt] = useState(0)
  const endAttempt = useRef<() => void>(undefined)
  const retry = () =>
    new Promise<void>(resolve => {
      endAttempt.current = resolve
      setAttempt(attempt + 1)
    })
  return (
    <>
      <Image
        {...props}
        // A view that has failed does not load the same address again.
        key={attempt}
        onLoad={event => {
          setMissing(undefined)
          onLoad?.(event)
        }}
        onError={failure => {
          setMissing(address)
          onError?.(failure)
        }}
        onLoadEnd={() => {
          endAttempt.current?.()
          onLoadEnd?.()
        }}
      />
      {missing !== undefined && missing === address && <Repetition ask={retry} />}
    </>
  )
}

/** A component of its own, since hardly any picture needs it. */
function Repetition({ask}: {ask: () => Promise<void>}) {
  useRetry(true, ask)
  return null
}
