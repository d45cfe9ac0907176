import {useEffect} from 'react'
import type {NavigationTrackerProps} from './contract'

export function NavigationTracker({ref, tracerProvider, children}: NavigationTrackerProps) {
  useEffect(() => {
    const navigation = ref.current
    const tracer = tracerProvider?.getTracer('navigation')
    if (!navigation || !tracer) return
    let shown: {name: string; span: {end(): void}} | undefined
    const look = () => {
      const name = navigation.getCurrentRoute()?.name
      if (name === shown?.name) return
      shown?.span.end()
      shown = name ? {name, span: tracer.startSpan(name, {})} : undefined
    }
    look()
    const off = navigation.addListener('state', look)
    return () => {
      off()
      shown?.span.end()
    }
  }, [ref, tracerProvider])
  return children
}
