import {services} from '../services'
import type {Monitoring, Tracer, TracerProvider} from './contract'

type Span = ReturnType<Tracer['startSpan']>
type BufferedSpan = {tracer: string; name: string; startTime: number; ended: boolean; real?: Span}

const record = (kind: string, name: string, properties?: object) => services.record('monitoring', kind, name, properties)

const ownProvider: TracerProvider = {
  getTracer: tracer => ({
    startSpan: (name, {startTime = Date.now()}) => ({end: () => record('span', name, {tracer, startTime, endTime: Date.now()})}),
  }),
}

let provider: TracerProvider | undefined
let buffer: BufferedSpan[] = []

/** Buffers spans, because startup is measured before a tracer provider exists. */
const bufferingTracer = (tracer: string): Tracer => ({
  startSpan(name, {startTime = Date.now()}) {
    const span: BufferedSpan = {tracer, name, startTime, ended: false}
    buffer.push(span)
    return {
      end() {
        span.ended = true
        span.real?.end()
      },
    }
  },
})

export const monitoring: Monitoring = {
  useStart: () => ({isStarted: true, isPending: false}),
  useTracerProvider: isStarted => ({tracerProvider: isStarted ? ownProvider : null, isLoading: false}),
  setGlobalTracerProvider(newProvider) {
    provider = newProvider
    for (const span of buffer) {
      span.real = newProvider.getTracer(span.tracer).startSpan(span.name, {startTime: span.startTime})
      if (span.ended) span.real.end()
    }
    buffer = []
  },
  getTracer: name => provider?.getTracer(name) ?? bufferingTracer(name),
  addBreadcrumb: text => record('breadcrumb', text),
  logMessage: (text, severity, properties) => record('log', text, {severity, ...properties}),
  addSessionProperty: (name, value, permanent) => record('property', name, {value, permanent}),
  setUserIdentifier: value => record('user', 'identifier', {value}),
  setUsername: value => record('user', 'name', {value}),
  setUserEmail: value => record('user', 'email', {value}),
}
