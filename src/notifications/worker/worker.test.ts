/*
 * Runs the worker's code in a page, with stubs for the worker's `registration` and `clients`.
 * `openPage` puts a fake client into `pages` and connects it to `listenToPushWorker`, so that the
 * probe, the claim and the commit really pass between both sides. The tests then look at who was
 * told: the page's callbacks, `showNotification` or `openWindow`.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { listenToPushWorker } from '../foregroundPush'
import { writeRestTimerSuppression } from '../restTimerSuppression'
import { openNotification } from './openNotification'
import { showPush } from './showPush'

type Consumer = Parameters<typeof listenToPushWorker>[0]
type Show = Consumer['show']

const showNotification = vi.fn<(title: string, options: NotificationOptions) => void>()
const openWindow = vi.fn<(address: string) => void>()
const pages: object[] = []
let count = 0

/** A fake client of the worker that is connected to the page's side of the protocol. */
function openPage(consumer: Partial<Consumer> = {}, client: Partial<WindowClient> = {}) {
  // Each page gets its own inbox. The mocked getter must be in place before `listenToPushWorker`
  // is called, or the page would not listen to this inbox.
  const inbox = new EventTarget()
  const page = {
    getOwnerId: () => 'authz-v2:anna',
    show: vi.fn<Show>(() => true),
    refresh: vi.fn<Consumer['refresh']>(),
    open: vi.fn<Consumer['open']>(),
    ...consumer,
  }
  vi.spyOn(navigator, 'serviceWorker', 'get').mockReturnValue(inbox as ServiceWorkerContainer)
  listenToPushWorker(page)
  pages.push({
    visibilityState: 'visible',
    focused: false,
    url: `${location.origin}/dashboard`,
    // Messages are cloned as a real `postMessage` would do, and the ports are handed on with the
    // event, so that the page can answer.
    postMessage: (message: object, ports: MessagePort[] = []) =>
      inbox.dispatchEvent(new MessageEvent('message', { data: structuredClone(message), ports })),
    focus: vi.fn<() => void>(),
    ...client,
  })
  return page
}

/**
 * The title is in both parts and the data's one wins; the body is only in `notification`.
 */
const push = {
  data: { notificationTypeId: '5', relatedClientId: 'anna', title: 'Новый чек-ин' },
  notification: { title: 'Palvano', body: 'Анна ждёт вашего ответа' },
}

// The array is emptied in place because the `matchAll` stub returns this same array. The returned
// function runs after each test.
beforeEach(() => {
  pages.length = 0
  vi.stubGlobal('registration', { showNotification })
  vi.stubGlobal('clients', { matchAll: async () => pages, openWindow })
  return () => vi.unstubAllGlobals()
})

test('of all pages in front, the one in use shows a push, and every page hears of it', async () => {
  // Focused yet hidden: this page comes first in the sorted list, so only the check of
  // `visibilityState` keeps the push from it.
  const behind = openPage({}, { visibilityState: 'hidden', focused: true })
  const beside = openPage()
  const inUse = openPage({}, { focused: true })
  await showPush(push)
  // Without an id in the message, both deliveries get the same `payload:` hash, by which the page
  // can tell the repetition.
  await showPush(push) // delivered twice
  const { data, notification } = push
  const shown = { title: data.title, body: notification.body, data }
  expect(inUse.show).toHaveBeenCalledExactlyOnceWith(shown)
  expect(beside.show).not.toHaveBeenCalled()
  expect(behind.show).not.toHaveBeenCalled()
  expect(behind.refresh).toHaveBeenCalledWith(data)
  expect(showNotification).not.toHaveBeenCalled()
})

// In the last case the owner is a different one at each reading, since the counter grows with
// every call. In every case the push must fall through to the system exactly once.
test.each<[string, () => unknown]>([
  ['no page is open', () => undefined],
  ['all pages lie behind others', () => openPage({}, { visibilityState: 'hidden' })],
  ['nobody is signed in there', () => openPage({ getOwnerId: () => null })],
  ['the page can not show it', () => openPage({ show: () => Promise.reject(new Error()) })],
  ['somebody else signs in meanwhile', () => openPage({ getOwnerId: () => `${(count += 1)}` })],
])('the system tells of a push when %s', async (_, open) => {
  open()
  await showPush(push)
  expect(showNotification).toHaveBeenCalledExactlyOnceWith(
    'Новый чек-ин',
    expect.objectContaining({
      body: 'Анна ждёт вашего ответа',
      data: push.data,
      tag: expect.stringMatching(/^push-payload:[\da-f]+$/),
    }),
  )
})

// The page's `show` never settles, so no result follows the commit. After 2000 ms `handOver`
// counts the push as shown, because a system notification might be a second one for the same push.
test('a page that has taken a push and stops is not followed by the system', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { show } = openPage({ show: vi.fn<Show>(() => new Promise(() => {})) })
  // Not awaited here, since it can finish only after the faked clock has been moved below.
  const handling = showPush(push)
  await vi.waitFor(() => expect(show).toHaveBeenCalled())
  await vi.advanceTimersByTimeAsync(2000)
  await handling
  vi.useRealTimers()
  expect(showNotification).not.toHaveBeenCalled()
})

// Revision 4 of the timer is suppressed. A push with revision 4 is dropped, and so is one without
// a revision, which reads as 0. Revision 5 is newer and is shown, and after 24 hours the
// suppression no longer holds.
test.each([
  { revision: '4', hours: 0, isShown: false },
  { revision: undefined, hours: 0, isShown: false },
  { revision: '5', hours: 0, isShown: true },
  { revision: '4', hours: 24, isShown: true },
])('the end of a skipped rest, revision $revision after $hours h: $isShown', async (end) => {
  await writeRestTimerSuppression({ timerId: 'a/b', revision: 4 })
  // Only `Date` is faked, after the suppression was written, so that the entry looks older while
  // real timers keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + end.hours * 3_600_000 })
  const { revision } = end
  await showPush({ data: { kind: 'restTimerCompleted', timerId: 'a/b', revision } })
  vi.useRealTimers()
  expect(showNotification).toHaveBeenCalledTimes(end.isShown ? 1 : 0)
})

// The subscription's endpoint is what makes this browser count silent pushes. An ordinary push
// then goes straight to the system without asking the page to show it, though the page is still
// told to refresh.
test('Safari gets a notification for each push, a quiet one for a rest that is over', async () => {
  const subscription = { endpoint: 'https://web.push.apple.com/QGuQ' }
  const pushManager = { getSubscription: async () => subscription }
  vi.stubGlobal('registration', { showNotification, pushManager })
  const { show, refresh } = openPage()
  await showPush(push)
  expect(refresh).toHaveBeenCalledOnce()
  expect(show).not.toHaveBeenCalled()
  await showPush({ data: { kind: 'restTimerCompleted', timerId: 'seen', revision: '1' } })
  expect(show).toHaveBeenCalledOnce()
  await writeRestTimerSuppression({ timerId: 'skipped', revision: 1 })
  await showPush({ data: { kind: 'restTimerCompleted', timerId: 'skipped', revision: '1' } })
  // The first push is no rest and sounds; the second was shown by the page and the third was
  // suppressed, so both are silent.
  expect(showNotification.mock.calls.map(([, { silent }]) => silent)).toEqual([false, true, true])
})

const check = { notificationTypeId: '12', recipientTypeId: '2', relatedEntityId: 'today' }
// An address on another host keeps only its path, and a path that could be read as another host
// falls back to '/'. Data nested under `FCM_MSG` must lead to the same page as plain data.
test.each([
  [{ actionUrl: '/c/training?day=2' }, '/c/training?day=2'],
  [{ actionUrl: '/.//evil.example/x' }, '/'],
  [{ actionUrl: 'https://evil.example/c/training' }, '/c/training'],
  [{ ...check }, '/c/checkin/today'],
  [{ FCM_MSG: { data: check } }, '/c/checkin/today'],
  [{ notificationTypeId: '99', recipientTypeId: '2' }, '/c/notifications'],
  [{ notificationTypeId: '5' }, '/notifications'],
])('a tap on %j opens %s', async (data, path) => {
  await openNotification(data)
  expect(openWindow).toHaveBeenCalledExactlyOnceWith(location.origin + path)

  // This page is visible and comes first in the list, but the hidden one is already at the address
  // and must be preferred. `openWindow` stays at the one call from before.
  const other = openPage()
  const there = openPage({}, { url: location.origin + path, visibilityState: 'hidden' })
  await openNotification(data)
  expect(openWindow).toHaveBeenCalledOnce()
  expect(there.open).toHaveBeenCalledExactlyOnceWith(path)
  expect(other.open).not.toHaveBeenCalled()
})
