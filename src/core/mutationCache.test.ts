import { MutationObserver, QueryClient, QueryObserver } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'

import { endIdentity } from './identityChange'
import { IdentityBoundMutationCache } from './mutationCache'

const identityChanged = expect.objectContaining({ name: 'RequestIdentityChangedError' })
const callbacks = { onSuccess: vi.fn(), onError: vi.fn(), onSettled: vi.fn() }
const cacheCallbacks = { onSuccess: vi.fn(), onError: vi.fn(), onSettled: vi.fn() }

let client: QueryClient

beforeEach(() => {
  client = new QueryClient({ mutationCache: new IdentityBoundMutationCache(cacheCallbacks) })
  client.setQueryData(['my'], 'Анна')
  return () => client.clear()
})

function startChange(mutationFn: () => Promise<string>, options = {}) {
  const observer = new MutationObserver(client, { ...callbacks, ...options, mutationFn })
  observer.subscribe(() => undefined)
  return { observer, outcome: observer.mutate(undefined).catch((error: unknown) => error) }
}

const called = (): number =>
  [callbacks, cacheCallbacks].flatMap(Object.values).flatMap((callback) => callback.mock.calls)
    .length

test('a change of the identity of now runs every callback once', async () => {
  expect(await startChange(() => Promise.resolve('ok')).outcome).toBe('ok')
  expect(called()).toBe(4)
  await startChange(() => Promise.reject(new Error('500'))).outcome
  expect(called()).toBe(8)
})

test.each([
  ['succeeds', () => Promise.resolve('ok')],
  ['fails', () => Promise.reject(new Error('500'))],
])('a change that %s after its identity has gone is forgotten', async (_, answer) => {
  const { outcome } = startChange(() => {
    endIdentity()
    return answer()
  })
  expect(await outcome).toEqual(identityChanged)
  expect(called()).toBe(0)
  expect(client.getQueryData(['my'])).toBe('Анна') // the sign-out has emptied the cache already
})

test('a change stays bound when its screen hands it new options meanwhile', async () => {
  let finish: (text: string) => void = () => undefined
  const { observer, outcome } = startChange(() => new Promise((resolve) => (finish = resolve)))
  await vi.waitFor(() => expect(finish).toHaveLength(1))
  observer.setOptions({ ...callbacks, meta: { failure: 'Не вышло' } })
  endIdentity()
  finish('ok')
  expect(await outcome).toEqual(identityChanged)
  expect(called()).toBe(0)
})

test.each(['onMutate', 'onSuccess', 'onSettled'])(
  'what %s wrote while the identity changed leaves the cache, and screens load again',
  async (step) => {
    const queryFn = vi.fn(() => Promise.resolve('Илья'))
    const screen = new QueryObserver(client, {
      queryKey: ['clients'],
      queryFn,
      staleTime: Infinity,
    })
    const close = screen.subscribe(() => undefined)
    const { outcome } = startChange(() => Promise.resolve('ok'), {
      [step]: async () => {
        endIdentity()
        await Promise.resolve()
        client.setQueryData(['my'], 'Анна')
        client.setQueryData(['clients'], 'клиенты Анны')
      },
    })
    expect(await outcome).toEqual(identityChanged)
    expect(client.getQueryData(['my'])).toBeUndefined()
    await vi.waitFor(() => expect(screen.getCurrentResult().data).toBe('Илья'))
    close()
  },
)

test('emptying the client returns its screens to rest', async () => {
  const { observer } = startChange(() => new Promise(() => undefined))
  expect(observer.getCurrentResult().status).toBe('pending')
  client.clear()
  expect(observer.getCurrentResult().status).toBe('idle')
})
