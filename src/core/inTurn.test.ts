/*
 * Checks that inTurn holds back a second call until the first has ended, and drops it if the
 * identity ends meanwhile. Both tests keep the first call open and read from begun which work has
 * started.
 */
import { expect, test } from 'vitest'

import { endIdentity, RequestIdentityChangedError } from './identityChange'
import { inTurn } from './inTurn'

/** Starts two calls; the test decides how the first one ends. */
function callTwice() {
  const begun: string[] = []
  let end: (failure?: Error) => void = () => undefined
  const work = inTurn((name: string) => {
    begun.push(name)
    return new Promise<void>((resolve, reject) => {
      end = (failure) => (failure ? reject(failure) : resolve())
      if (name === 'second') resolve()
    })
  })
  const first = work('first')
  const second = work('second')
  // Looks end up when called, because it is replaced once the work begins.
  return { begun, first, second, end: (failure?: Error) => end(failure) }
}

test('the next call begins when the one before it has ended, also by a failure', async () => {
  const { begun, first, second, end } = callTwice()
  // Work starts in a promise callback, so begun is still empty right after the calls.
  await expect.poll(() => begun).toEqual(['first'])
  end(new Error('500'))
  await expect(first).rejects.toThrow('500')
  await second
  expect(begun).toEqual(['first', 'second'])
})

test('what waits for its turn ends with the person who began it', async () => {
  const { begun, second, end } = callTwice()
  await expect.poll(() => begun).toEqual(['first'])
  // The second call holds the signal from when it was made, so it rejects without starting.
  endIdentity()
  end()
  await expect(second).rejects.toThrow(RequestIdentityChangedError)
  expect(begun).toEqual(['first'])
})
