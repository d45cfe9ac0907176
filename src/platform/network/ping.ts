/** The time of a small request: neither platform lets an application send a real ping. An address without a scheme means plain http. */
export async function ping(address: string, timeoutMs: number): Promise<number> {
  const host = (/^https?:\/\//.test(address) ? address : `http://${address}`).replace(/\/$/, '')
  const ended = new AbortController()
  const timer = setTimeout(() => ended.abort(new Error(`No answer from ${host} within ${timeoutMs} ms`)), timeoutMs)
  const startedAt = performance.now()
  try {
    await fetch(`${host}/ping`, {mode: 'no-cors', cache: 'no-store', signal: ended.signal})
    return Math.round(performance.now() - startedAt)
  } finally {
    clearTimeout(timer)
  }
}
