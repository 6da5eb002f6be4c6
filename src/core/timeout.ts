/** Rejects with `message` after the time. The work itself isn't stopped. */
export async function withTimeout<T>(
  work: Promise<T>,
  milliseconds: number,
  message: string,
): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(message)), Math.max(0, milliseconds))
  })
  try {
    return await Promise.race([work, timeout])
  } finally {
    clearTimeout(timer)
  }
}

/** Whether the work settles within the time, also with a failure. */
export const endsWithin = (work: Promise<unknown>, milliseconds: number): Promise<boolean> => {
  const ending = work.then(
    () => true,
    () => true,
  )
  return withTimeout(ending, milliseconds, 'Still at work').catch(() => false)
}

/** Rejects with the signal's reason if it aborts first, or has aborted before. */
export async function wait(milliseconds: number, signal: AbortSignal): Promise<void> {
  signal.throwIfAborted()
  await new Promise<void>((resolve, reject) => {
    const cancel = (): void => {
      clearTimeout(timer)
      reject(signal.reason)
    }
    const timer = setTimeout(() => {
      signal.removeEventListener('abort', cancel)
      resolve()
    }, milliseconds)
    signal.addEventListener('abort', cancel, { once: true })
  })
}
