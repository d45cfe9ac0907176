let wanted = false
let lock: WakeLockSentinel | undefined

// The browser lets go whenever the page is hidden.
async function hold() {
  if (document.visibilityState !== 'visible') return
  const held = await navigator.wakeLock?.request('screen').catch(() => undefined) // a low battery may refuse
  if (wanted && lock?.released !== false) lock = held
  else await held?.release()
}

export function keepScreenOn(on: boolean) {
  if (on === wanted) return
  wanted = on
  if (on) {
    document.addEventListener('visibilitychange', hold)
    void hold()
  } else {
    document.removeEventListener('visibilitychange', hold)
    void lock?.release()
    lock = undefined
  }
}
