import {useEffect, useRef} from 'react'
import {monitoring} from '#/platform/monitoring/monitoring'
import {trace, warn} from './logger'

const TRACER_NAME = 'embrace-default-tracer'
const STARTUP = 'startup'

// One running span per name
const running = new Map<string, {end(): void}>()

export function startEmbraceTrace(name: string, startTimeMs?: number) {
  const tracer = monitoring.getTracer(TRACER_NAME)
  if (!tracer) return warn('Tried to start Embrace trace but getTracer() returned null', {name, startTimeMs})
  const previous = running.get(name)
  if (previous) {
    trace(`Embrace trace with name "${name}" already running, ending it and starting a new one`)
    previous.end()
  }
  running.set(name, tracer.startSpan(name, {startTime: startTimeMs || Date.now()}))
}

export function endEmbraceTrace(name: string) {
  const span = running.get(name)
  if (!span) return trace(`No Embrace trace found with name "${name}"`)
  span.end()
  running.delete(name)
}

export const startStartupTrace = (startTimeMs?: number) => startEmbraceTrace(STARTUP, startTimeMs)
export const endStartupTrace = () => endEmbraceTrace(STARTUP)

/** Starts the monitoring service and registers its tracer provider globally. Use it once, in the app's root component. */
export function useInitializeEmbrace() {
  const {isStarted, isPending} = monitoring.useStart()
  const {tracerProvider, isLoading} = monitoring.useTracerProvider(isStarted)
  const wasInstalled = useRef(false)

  useEffect(() => {
    if (!isPending && !isStarted) warn('[Startup] Failed to initialize Embrace')
    if (!tracerProvider) return
    monitoring.setGlobalTracerProvider(tracerProvider)
    if (!wasInstalled.current) trace('[Startup] Initialize Embrace and start startup trace')
    wasInstalled.current = true
  }, [isPending, isStarted, tracerProvider])

  return {
    isEmbraceStarted: isStarted,
    isEmbracePending: isPending,
    embraceTracerProvider: tracerProvider,
    isLoadingEmbraceTracerProvider: isLoading,
  }
}
