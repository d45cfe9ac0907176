import type {ReactNode, RefObject} from 'react'
import type {Off} from '../contract'

export type Tracer = {startSpan(name: string, o: {startTime?: number}): {end(): void}} // ms since 1970
export type TracerProvider = {getTracer(name: string): Tracer}
export type Severity = 'info' | 'warning' | 'error'

export type Monitoring = {
  useStart(): {isStarted: boolean; isPending: boolean}
  useTracerProvider(isStarted: boolean): {tracerProvider: TracerProvider | null; isLoading: boolean}
  setGlobalTracerProvider(provider: TracerProvider): void
  getTracer(name: string): Tracer | null
  addBreadcrumb(text: string): void
  logMessage(text: string, severity: Severity, properties: object): void
  addSessionProperty(name: string, value: string, permanent: boolean): void
  setUserIdentifier(id: string | null): void
  setUsername(name: string | null): void
  setUserEmail(address: string | null): void
}

/** What the tracker needs from the navigation container. It records route names, never parameters. */
export type Navigation = {getCurrentRoute(): {name: string} | undefined; addListener(event: 'state', cb: () => void): Off}
export type NavigationTrackerProps = {ref: RefObject<Navigation | null>; tracerProvider: TracerProvider | null; children?: ReactNode}
