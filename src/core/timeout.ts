/** Fails with the message when the work takes longer; the work itself goes on. */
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

/** Whether the work comes to an end, good or bad, within that time. */
export const endsWithin = (work: Promise<unknown>, milliseconds: number): Promise<boolean> => {
  const ending = work.then(
    () => true,
    () => true,
  )
  return withTimeout(ending, milliseconds, 'Still at work').catch(() => false)
}

/** Fails with the signal's reason when that ends first. */
export function wait(milliseconds: number, signal: AbortSignal): Promise<void> {
  return new Promise((resolve, reject) => {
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
