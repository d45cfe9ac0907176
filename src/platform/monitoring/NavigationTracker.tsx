import {useEffect} from 'react'
import type {NavigationTrackerProps} from './contract'

export function NavigationTracker({ref, tracerProvider, children}: NavigationTrackerProps) {
  useEffect(() => {
    const navigation = ref.current
    const tracer = tracerProvider?.getTracer('navigation')
    if (!navigation || !tracer) return
    let current: {name: string; span: {end(): void}} | undefined
    const trackRoute = () => {
      const name = navigation.getCurrentRoute()?.name
      if (name === current?.name) return
      current?.span.end()
      current = name ? {name, span: tracer.startSpan(name, {})} : undefined
    }
    trackRoute()
    const off = navigation.addListener('state', trackRoute)
    return () => {
      off()
      current?.span.end()
    }
  }, [ref, tracerProvider])
  return children
}
