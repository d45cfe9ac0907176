import {services} from '../services'
import type {Monitoring, Tracer, TracerProvider} from './contract'

type Span = ReturnType<Tracer['startSpan']>
type HeldSpan = {tracer: string; name: string; startTime: number; ended: boolean; real?: Span}

const record = (kind: string, name: string, properties?: object) => services.record('monitoring', kind, name, properties)

const ownProvider: TracerProvider = {
  getTracer: tracer => ({
    startSpan: (name, {startTime = Date.now()}) => ({end: () => record('span', name, {tracer, startTime, endTime: Date.now()})}),
  }),
}

let provider: TracerProvider | undefined
let held: HeldSpan[] = []

/** The start of the application is measured before there is anybody to report to. */
const holdingTracer = (tracer: string): Tracer => ({
  startSpan(name, {startTime = Date.now()}) {
    const span: HeldSpan = {tracer, name, startTime, ended: false}
    held.push(span)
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
  setGlobalTracerProvider(chosen) {
    provider = chosen
    for (const span of held) {
      span.real = chosen.getTracer(span.tracer).startSpan(span.name, {startTime: span.startTime})
      if (span.ended) span.real.end()
    }
    held = []
  },
  getTracer: name => provider?.getTracer(name) ?? holdingTracer(name),
  addBreadcrumb: text => record('breadcrumb', text),
  logMessage: (text, severity, properties) => record('log', text, {severity, ...properties}),
  addSessionProperty: (name, value, permanent) => record('property', name, {value, permanent}),
  setUserIdentifier: value => record('user', 'identifier', {value}),
  setUsername: value => record('user', 'name', {value}),
  setUserEmail: value => record('user', 'email', {value}),
}
