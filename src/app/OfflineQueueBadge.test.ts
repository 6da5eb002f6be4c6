/*
 * Tests the badge against the real outbox in IndexedDB, with a fake session and server answers
 * chosen by each test. The tests queue operations, let a sync run or hold it back, and check which
 * sign or alert appears. Holding the `palvano-outbox-drain` lock keeps operations unsent, while
 * fake timers and a shifted clock let videos age and periodic checks come round.
 */
import { QueryClient, VueQueryPlugin } from '@tanstack/vue-query'
import { deleteDB, openDB } from 'idb'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import {
  enqueueOutboxOp,
  getOpsForScope,
  requestOutboxSync,
  startOutboxSync,
  type OutboxWrite,
} from '@/core/outbox'
import type { AuthStore } from '@/identity/authStore'
import { signInAsTrainer } from '@/testing/fakeSession'
import { ConfirmDialog } from '@/ui/confirm'

import OfflineQueueBadge from './OfflineQueueBadge.vue'

const sign = page.getByRole('status', { name: 'Синхронизация тренировки' })
const DAY = 24 * 60 * 60 * 1000

let auth: AuthStore
/**
 * The session calls this through a wrapper, so a test can change the answers after the sign-in.
 */
let answer: (path: string) => Response | undefined

/** Advances fake timers. IndexedDB and Web Locks keep running in real time. */
const wait = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

function openBadge() {
  const routes = [
    { path: '/', component: {} },
    { path: '/c/workout/:programId/:dayId', name: 'c-workout', component: {} },
  ]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const queryClient = new QueryClient()
  return render(OfflineQueueBadge, {
    global: { plugins: [router, [VueQueryPlugin, { queryClient }]] },
  })
}

/**
 * Moves the fake clock on by half a second before it looks. Under `expect.poll` each try adds
 * another 500 ms, so a delayed sign gets its time.
 */
async function isSignShownLater(): Promise<boolean> {
  await wait(500)
  return sign.query() !== null
}

beforeEach(async () => {
  answer = () => undefined
  const session = await signInAsTrainer((path) => answer(path))
  auth = session.auth
  // Deleted before the sync starts, so that no operation of an earlier test is sent or counted.
  // The timers are faked last, after sign-in and first sync have run in real time.
  await deleteDB('palvano-outbox')
  startOutboxSync(auth, new QueryClient())
  await requestOutboxSync()
  vi.useFakeTimers({
    toFake: ['Date', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
  })
  return () => {
    auth.$dispose()
    vi.useRealTimers()
    vi.unstubAllGlobals()
  }
})

/**
 * Queues a write in the session's current scope, with a path made from the dedupe key. `changes`
 * is spread last and so overrides any of these values.
 */
const enqueue = (dedupeKey: string, changes: Partial<OutboxWrite> = {}) =>
  enqueueOutboxOp({
    identityId: 'marina',
    authorizationScopeId: auth.durableAuthorizationScopeId ?? '',
    path: `workout-results/${dedupeKey}`,
    body: {},
    dedupeKey,
    capturedAt: new Date().toISOString(),
    ...changes,
  })

/**
 * Tests set the age of the video through `capturedAt`: at 29 days the operation can still be sent,
 * at 31 the video has to be attached again.
 */
const withVideo = { body: { attachmentKeys: [{ storageKey: 'video/a.mp4' }] } }

test('it tells what was refused or lost its video, and sends again what can be sent', async () => {
  answer = () => Response.json({ detail: 'Нет такой программы' }, { status: 404 })
  await enqueue('squat')
  await enqueue('bench', {
    ...withVideo,
    capturedAt: new Date(Date.now() - 29 * DAY).toISOString(),
  })
  await enqueue('news', { visibility: 'silent' })
  await enqueue('row', { ...withVideo, capturedAt: new Date(Date.now() - 31 * DAY).toISOString() })
  await requestOutboxSync()
  await openBadge()
  const alerts = page.getByRole('alert')
  // `row` is 31 days old and has lost its video. `squat` and `bench` were refused with 404, which
  // makes two; the silent `news` isn't counted.
  await expect.element(alerts.nth(0)).toHaveTextContent('Видео нужно прикрепить заново: 1')
  await expect.element(alerts.nth(1)).toHaveTextContent('Не отправлено: 2')
  await expect.element(alerts.nth(1)).toHaveTextContent('Изменения сохранены на устройстве.')

  const requests: string[] = []
  let release = (): void => undefined
  const held = new Promise<void>((resolve) => (release = resolve))
  // With the lock taken, the retry can't send yet, and the alerts can be checked in between.
  const locked = navigator.locks.request('palvano-outbox-drain', () => held)
  // Two days later `bench` is 31 days old too and joins `row`, which leaves only `squat` to be
  // sent again.
  vi.setSystemTime(Date.now() + 2 * DAY)
  answer = (path) => void requests.push(path)
  const retry = page.getByRole('button', {
    name: 'Повторить отправку несинхронизированных изменений',
  })
  await retry.click()
  await expect.element(alerts.nth(0)).toHaveTextContent('Видео нужно прикрепить заново: 2')
  await expect.element(alerts).toHaveLength(1)
  release()
  await locked
  await requestOutboxSync()
  expect(requests).toEqual(['workout-results/squat'])
})

test('each refused workout leads to where it is put right, and can be given up', async () => {
  answer = () => Response.json({ detail: 'Демо-клиента нельзя изменить' }, { status: 403 })
  // Each exercise is an operation of its own; the body tells which workout it belongs to.
  const exercise = (exerciseEntryId: string, recordedDate: string) =>
    enqueue(exerciseEntryId, {
      path: 'my/workout-results',
      capturedAt: `${recordedDate}T10:00:00.000Z`,
      body: { programId: 'strength', trainingDayId: 'lower', recordedDate, exerciseEntryId },
    })
  await exercise('squat', '2026-04-30')
  await exercise('row', '2026-05-09')
  await requestOutboxSync()
  await render(ConfirmDialog)
  await openBadge()
  const alert = page.getByRole('alert')
  const workout = alert.getByRole('link', { name: 'Тренировка, 30 апр.' })
  await expect.element(workout).toHaveTextContent('Демо-клиента нельзя изменить')
  // The link is built from the body: programme and day in the path, the date in the query and the
  // exercise entry as the hash.
  const place = '/c/workout/strength/lower?date=2026-04-30#squat'
  await expect.element(workout).toHaveAttribute('href', place)

  await alert.getByRole('button', { name: /Удалить .* 30 апр/ }).click()
  const question = page.getByRole('alertdialog')
  // The pattern wants something other than a full stop before the full stop, so the sentence in
  // front can't end with two.
  await expect.element(question).toHaveTextContent(/[^.]\. Будет потеряно: 1 изменение/)
  await question.getByRole('button', { name: 'Удалить' }).click()
  await expect.element(alert).toHaveTextContent('Не отправлено: 1')
  // Giving up the workout of 30 April removes its operation from the outbox; the one of 9 May
  // stays.
  const left = await getOpsForScope(auth.durableAuthorizationScopeId ?? '')
  expect(left).toMatchObject([{ dedupeKey: 'row' }])
})

test('a short write shows nothing, a long one a sign until it has arrived', async () => {
  const shown: string[] = []
  // Collects the page text whenever the DOM changes, because a check at the end would miss a sign
  // that only flashed up.
  const observer = new MutationObserver(() => shown.push(document.body.innerText))
  observer.observe(document.body, { childList: true, subtree: true })
  await enqueue('squat')
  await openBadge()
  // No sign may come in the first 1.4 seconds, nor in the ten after the sync, when a leftover
  // timer could still fire.
  await wait(1400)
  await requestOutboxSync()
  await wait(10_000)
  expect(shown.join()).not.toContain('Синхронизация')
  observer.disconnect()

  // The outbox can't drain while this callback holds the lock, so the write keeps waiting and the
  // sign has to appear.
  await navigator.locks.request('palvano-outbox-drain', async () => {
    await enqueue('squat')
    await expect.poll(isSignShownLater).toBe(true)
  })
  await requestOutboxSync()
  await expect.poll(isSignShownLater).toBe(false)
})

test('an unreadable database is reported until it can be read again', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // IndexedDB refuses to open a database at a lower version than the stored one, so raising it to
  // 2 makes the badge's reads fail.
  const later = await openDB('palvano-outbox', 2)
  await openBadge()
  const alert = page.getByRole('alert')
  await expect.element(alert).toHaveTextContent('Локальные данные временно недоступны')
  // Closed first, because deleting a database waits for its open connections.
  later.close()
  await deleteDB('palvano-outbox')
  await page.getByRole('button', { name: 'Повторно открыть локальные данные' }).click()
  await expect.element(alert).not.toBeInTheDocument()
})

test('what nobody announces is noticed all the same', async () => {
  await navigator.locks.request('palvano-outbox-drain', async () => {
    await enqueue('squat', {
      ...withVideo,
      capturedAt: new Date(Date.now() - 29 * DAY).toISOString(),
    })
    await openBadge()
    // Setting the clock fires no timer or event. The video goes from 29 to 31 days unannounced,
    // and the badge's own check has to notice it within the next minute.
    vi.setSystemTime(Date.now() + 2 * DAY)
    await wait(60_000)
    const alert = page.getByRole('alert')
    await expect.element(alert).toHaveTextContent('Видео нужно прикрепить заново: 1')

    vi.spyOn(console, 'error').mockReturnValue()
    const later = await openDB('palvano-outbox', 2)
    await wait(60_000)
    await expect.element(alert.first()).toHaveTextContent('Локальные данные временно недоступны')
    later.close()
    await deleteDB('palvano-outbox')
    // Once reading has failed, the recovery has to show within three seconds and not only after
    // another minute.
    await wait(3000)
    await expect.element(alert).not.toBeInTheDocument()
  })
})

test('a page that was put aside sees what another one did meanwhile', async () => {
  await navigator.locks.request('palvano-outbox-drain', async () => {
    const op = await enqueue('squat')
    await openBadge()
    await expect.poll(isSignShownLater).toBe(true)
    // Writes to the database directly and past the outbox module, as another page would, so
    // nothing here is notified.
    const other = await openDB('palvano-outbox')
    await other.put('ops', { ...op, status: 'failed', lastError: 'Нет такой программы' })
    other.close()
    // Browsers set `persisted` when a page returns from the back/forward cache. The badge has to
    // read again then, within 100 ms instead of at its next periodic check.
    window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
    await wait(100)
    await expect.element(page.getByRole('alert')).toHaveTextContent('Не отправлено: 1')
  })
})

test('people are told once what waits for an earlier trainer', async () => {
  // Queues an exercise in a scope other than the session's current one.
  const exercise = (trainingDayId: string, recordedDate: string, exerciseEntryId: string) =>
    enqueue([trainingDayId, recordedDate, exerciseEntryId].join(), {
      authorizationScopeId: 'earlier',
      path: 'my/workout-results',
      body: { programId: 'strength', trainingDayId, recordedDate, exerciseEntryId },
    })
  await exercise('lower', '2026-05-07', 'squat')
  await exercise('upper', '2026-05-05', 'bench')
  await exercise('upper', '2026-05-05', 'row')
  await enqueue('another person', { identityId: 'ilya', authorizationScopeId: 'earlier' })
  await openBadge()
  const alert = page.getByRole('alert')
  // Three exercises make two workouts, as `bench` and `row` share day and date. The operation of
  // another identity isn't counted, and 5 May is listed first although 7 May was queued before it.
  await expect.element(alert).toHaveTextContent('Не отправлено: 2 тренировки')
  await expect.element(alert).toHaveTextContent(/прежнего тренера \(5 мая.*, 7 мая.*\)/)
  await page.getByRole('button', { name: 'Понятно' }).click()
  await expect.element(alert).not.toBeInTheDocument()

  await exercise('upper', '2026-05-09', 'bench')
  await wait(3000)
  // The two workouts already acknowledged aren't told again; only the one of 9 May counts.
  await expect.element(alert).toHaveTextContent('Не отправлено: 1 тренировка')
  // Acknowledging deletes nothing: the four exercises and the other person's operation are still
  // stored.
  expect(await getOpsForScope('earlier')).toHaveLength(5)
})

test('nothing of one person is told to the next', async () => {
  answer = () => new Response(null, { status: 400 })
  await enqueue('squat')
  await requestOutboxSync()
  await openBadge()
  await expect.element(page.getByRole('alert')).toBeVisible()
  // The badge stays mounted when the scope changes, so its alert has to go without a reload.
  auth.handleAuthorizationScopeMismatch()
  await wait(3000)
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
})
