import {steadyNow} from '../clock/clock'
import {request} from './request'

/** Measures a small HTTP request, because neither platform allows ICMP pings. Without a scheme the address uses http. */
export async function ping(address: string, timeoutMs: number): Promise<number> {
  const host = (/^https?:\/\//.test(address) ? address : `http://${address}`).replace(/\/$/, '')
  const startedAt = steadyNow()
  await request(`${host}/ping`, timeoutMs)
  return Math.round(steadyNow() - startedAt)
}
