/** Polyfills for the oldest supported browsers. Workers don't load them, so their code must do without. */

if (!('withResolvers' in Promise)) {
  Object.assign(Promise, {
    withResolvers() {
      let settle: unknown[] = []
      const promise = new Promise((...functions) => {
        settle = functions
      })
      const [resolve, reject] = settle
      return { promise, resolve, reject }
    },
  })
}

AbortSignal.any ??= (signals) => {
  const whole = new AbortController()
  for (const signal of signals) {
    const end = (): void => whole.abort(signal.reason)
    if (signal.aborted) end()
    else signal.addEventListener('abort', end, { once: true, signal: whole.signal })
  }
  return whole.signal
}
