let asking: Promise<boolean> | undefined

/**
 * Asks the browser not to evict this origin's data when space runs low. Some ask the person, so call it only
 * once there is something that exists on this device alone.
 */
export function requestPersistentStorage(): Promise<boolean> {
  asking ??= (async () => (await navigator.storage?.persist?.()) ?? false)().catch(() => false)
  return asking
}
