let wanted = false
let lock: WakeLockSentinel | undefined

// Called again whenever the page becomes visible, because the browser releases the wake lock when it is hidden.
async function acquire() {
  if (document.visibilityState !== 'visible') return
  const newLock = await navigator.wakeLock?.request('screen').catch(() => undefined) // may be refused when the battery is low
  if (wanted && lock?.released !== false) lock = newLock
  else await newLock?.release()
}

export function keepScreenOn(on: boolean) {
  if (on === wanted) return
  wanted = on
  if (on) {
    document.addEventListener('visibilitychange', acquire)
    void acquire()
  } else {
    document.removeEventListener('visibilitychange', acquire)
    void lock?.release()
    lock = undefined
  }
}
