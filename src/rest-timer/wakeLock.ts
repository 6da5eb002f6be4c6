let held: Promise<WakeLockSentinel | null> | null = null

async function request(): Promise<WakeLockSentinel | null> {
  try {
    return await navigator.wakeLock.request('screen')
  } catch {
    return null // browsers refuse when the battery is low, for example
  }
}

async function release(lock: Promise<WakeLockSentinel | null>): Promise<void> {
  held = null
  await (await lock)?.release()
}

async function hold(): Promise<void> {
  const own = request()
  held = own
  const forget = (): void => {
    if (held === own) held = null
  }
  const lock = await own
  if (lock) lock.addEventListener('release', forget)
  else forget()
}

/** `release` waits for a pending request, so that a lock granted too late is released as well. */
export function keepScreenOn(isWanted: boolean): void {
  if (!isWanted && held) void release(held)
  if (isWanted && !held && 'wakeLock' in navigator) void hold()
}
