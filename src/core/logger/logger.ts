import {ENV_NAME} from '#/core/env'
import {monitoring} from '#/platform/monitoring/monitoring'

// Logs to the monitoring service: `trace` adds a breadcrumb, the other levels send a log message with properties.

const INFO = 'info'
const WARNING = 'warning'
const ERROR = 'error'

/** URLs are logged without their query, which may contain secrets. */
const withoutQueries = (text: string) => text.replace(/(:\/\/[^\s"\\?]*)\?[^\s"\\]*/g, '$1')

type Properties = Record<string, unknown>

/** Returns a message for any thrown value. */
export function errorText(failure: unknown): string {
  if (failure instanceof Error) return failure.message || failure.name
  const message = (failure as {message?: unknown} | null | undefined)?.message
  return typeof message === 'string' && message ? message : typeof failure === 'string' ? failure : asJson(failure)
}

function asJson(value: unknown): string {
  try {
    return JSON.stringify(value) ?? String(value)
  } catch {
    // A circular value cannot be serialized, but the message is still logged.
    return 'stringify error'
  }
}

function propertyTexts(properties: unknown): Properties {
  const isRecord = typeof properties === 'object' && properties !== null && !Array.isArray(properties) && !(properties instanceof Error)
  const texts: Properties = isRecord ? {...properties} : {props: properties instanceof Error ? errorText(properties) : properties}
  for (const [name, value] of Object.entries(texts)) if (value) texts[name] = withoutQueries(typeof value === 'string' ? value : asJson(value))
  return texts
}

export function consoleWarn(message: string, ...values: unknown[]) {
  if (ENV_NAME !== 'PROD') console.warn(message, ...values)
}

function consoleError(message: string, ...values: unknown[]) {
  if (ENV_NAME !== 'PROD') console.error(message, ...values)
}

export function trace(message = '', data?: unknown) {
  monitoring.addBreadcrumb(withoutQueries(data ? `${message} ${asJson(data)}` : message))
}

export const debug = trace

export function info(message = '', properties: unknown = {}) {
  monitoring.logMessage(withoutQueries(message), INFO, propertyTexts(properties))
}

export function warn(message = '', properties: unknown = {}) {
  const texts = propertyTexts(properties)
  consoleWarn(message, texts)
  monitoring.logMessage(withoutQueries(message), WARNING, texts)
}

export function error(message = '', properties: unknown = {}) {
  const texts = propertyTexts(properties)
  consoleError(message, texts)
  monitoring.logMessage(withoutQueries(message), ERROR, texts)
}

export const screen = (name = '') => monitoring.addBreadcrumb(`screen: ${name}`)

/** What the user did with the offline notice in this monitoring session. */
export const OFFLINE_MODAL_SESSION_PROPERTIES = {
  DISPLAYED: '[offline modal] displayed',
  GO_TO_DOWNLOADS: '[offline modal] modal open; user navigated to downloads',
  RETRY: '[offline modal] modal open; user initiated retry',
  RETRY_SUCCESS: '[offline modal] modal open; retry successful',
  RETRY_FAIL: '[offline modal] modal open; retry unsuccessful',
} as const

export function addEmbraceSessionProperty(o: {property: string; propertyValue: string; permanent?: boolean}) {
  monitoring.addSessionProperty(o.property, o.propertyValue, o.permanent ?? false)
}

export function logAndSetSessionProperty(property: string, properties?: unknown) {
  addEmbraceSessionProperty({property, propertyValue: 'true'})
  info(property, properties)
}

export function initializeOfflineModalSessionProperties() {
  for (const property of Object.values(OFFLINE_MODAL_SESSION_PROPERTIES)) addEmbraceSessionProperty({property, propertyValue: 'false', permanent: true})
}
