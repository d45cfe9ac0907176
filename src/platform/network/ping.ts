import {steadyNow} from '../clock/clock'
import {request} from './request'

/** The time of a small request: neither platform lets an application send a real ping. An address without a scheme means plain http. */
export async function ping(address: string, timeoutMs: number): Promise<number> {
  const host = (/^https?:\/\//.test(address) ? address : `http://${address}`).replace(/\/$/, '')
  const startedAt = steadyNow()
  await request(`${host}/ping`, timeoutMs)
  return Math.round(steadyNow() - startedAt)
}
