/*
 * Runs the timer engine in several iframes of one browser page, which share localStorage as tabs
 * do. Tests steer a frame through `openTab`, put records into storage with `store` to imitate
 * another tab or an earlier page, and compare what the frames show with what is stored. Sound is
 * replaced by classes that count tones. Storage is cleared before each test and the frames are
 * removed after it, so that no old engine acts in the next one.
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest'

import { clearKeyValues } from '@/testing/clearKeyValues'

import type { RestTimerRecord } from './records'
import type * as Engine from './useRestTimer'

/**
 * These fields belong to the window of a frame: its scripts set `engine` and `tones`, and a test
 * sets `isStrict`.
 */
declare global {
  interface Window {
    engine?: typeof Engine
    tones?: number
    /** Whether sound has to be allowed in an event, as in Safari. */
    isStrict?: boolean
  }
}

/**
 * Both keys must equal those the engine uses, or the tests would read and write records it never
 * sees.
 */
const RECORD = 'palvano-rest-timer-authz-v2'
const OWNER = 'palvano-rest-timer-owner-authz-v2'
const WORKOUT = { workoutScope: 'self:program:day', returnPath: '/self/workout', label: 'Ноги' }

/** A frame has modules, storage events, locks and channels of its own, like a tab. */
const PAGE = `
<script>
  window.tones = 0
  class Node { connect(next) { return next } }
  window.GainNode = Node
  window.OscillatorNode = class extends EventTarget {
    connect(next) { return next }
    start() { window.tones += 1 }
    stop() {}
  }
  window.AudioContext = class {
    resume() {
      this.isAllowed ||= !window.isStrict || window.event?.type === 'click'
      return this.isAllowed ? Promise.resolve() : new Promise(() => {})
    }
    suspend = async () => {}
  }
</script>
<script type="module">
  window.engine = await import('/src/rest-timer/useRestTimer.ts')
</script>`

/**
 * Opens a frame and signs `scopeId` in; null stands for a person who isn't confirmed.
 */
async function openTab(scopeId: string | null) {
  const frame = document.createElement('iframe')
  frame.srcdoc = PAGE
  document.body.append(frame)
  // The frame imports the engine asynchronously, so its presence has to be polled for.
  await expect.poll(() => frame.contentWindow?.engine, { timeout: 10_000 }).toBeDefined()
  const page = frame.contentWindow
  if (!page?.engine) throw new Error('The tab did not load')
  const timer = page.engine.useRestTimer()
  await timer.initialize(scopeId)
  timer.setWorkoutContext(WORKOUT)
  const { cancelRestTimerOnLogout: signOut } = page.engine
  return { page, timer, signOut, countTones: () => page.tones ?? 0 }
}

const readStored = (): RestTimerRecord | null => JSON.parse(localStorage.getItem(RECORD) ?? 'null')
const readOwner = () => JSON.parse(localStorage.getItem(OWNER) ?? 'null')

/** Stores the timer as another tab would. */
function store(changes: Partial<RestTimerRecord>): void {
  // Epoch 3 fits the owner record OWN further down; tests that start with empty storage have to
  // override it.
  const kept: RestTimerRecord = {
    version: 5,
    timerId: 'kept',
    ownerId: 'anna',
    ownerEpoch: 3,
    status: 'running',
    totalSeconds: 90,
    endAt: Date.now() + 60_000,
    pausedRemainingSeconds: null,
    ...WORKOUT,
    completionNotified: false,
    completionDelivered: false,
    revision: 7,
    signalSyncPending: false,
    signalSyncToken: null,
    signalSyncNeedsRevision: false,
  }
  // Writing from the outer page fires a storage event in the frames, as a write by another tab
  // would.
  localStorage.setItem(RECORD, JSON.stringify({ ...kept, ...changes }))
}

beforeEach(async () => {
  localStorage.clear()
  await clearKeyValues()
})

afterEach(() => document.querySelectorAll('iframe').forEach((frame) => frame.remove()))

test('two tabs show and steer one timer, and one of them sounds', async () => {
  const [first, second] = [await openTab('anna'), await openTab('anna')]
  await first.timer.startTimer(90)
  await expect.poll(() => second.timer.displayTime.value).toBe('1:30')
  await second.timer.pauseTimer()
  await expect.poll(() => first.timer.isPaused.value).toBe(true)
  await first.timer.resumeTimer()
  // Starting and resuming each take a new revision, while pausing keeps the old one, hence 2.
  expect(readStored()).toMatchObject({ ...WORKOUT, status: 'running', revision: 2 })

  // Shortens the rest to 300 ms instead of waiting for 90 seconds.
  store({ ...readStored(), endAt: Date.now() + 300 })
  await expect.poll(() => readStored()?.completionDelivered, { timeout: 3000 }).toBe(true)
  await expect
    .poll(() => [first, second].map(({ timer }) => timer.status.value))
    .toEqual(['completed', 'completed'])
  // Gives the other tab time to sound as well, so that a second tone would be counted.
  await new Promise((resolve) => setTimeout(resolve, 600))
  expect(first.countTones() + second.countTones()).toBe(1)
})

test('a page that was reloaded during a rest sounds after a touch', async () => {
  // In empty storage the person begins with epoch 1, and a record of another epoch would not be
  // shown.
  store({ ownerEpoch: 1, endAt: Date.now() + 2500 })
  const { page, timer, countTones } = await openTab('anna')
  page.isStrict = true
  expect(timer.isRunning.value).toBe(true)
  // The click must happen inside the frame, because the replaced `resume` looks at that window's
  // current event. Without it, `resume` would never settle and no tone would come.
  page.document.body.click()
  await expect.poll(countTones, { timeout: 5000 }).toBe(1)
})

test('of two starts at one moment the later wins everywhere; a removed timer never returns', async () => {
  const tabs = [await openTab('anna'), await openTab('anna')]
  await Promise.all(tabs.map(({ timer }, index) => timer.startTimer(60 + index)))
  const stored = readStored()
  // The storage lock puts the two starts in sequence, so the second one finds revision 1 and takes
  // 2.
  expect(stored?.revision).toBe(2)
  const shown = () => tabs.map(({ timer }) => timer.timerId.value)
  await expect.poll(shown).toEqual([stored?.timerId, stored?.timerId])

  await tabs[0]?.timer.skipTimer()
  await expect.poll(shown).toEqual([null, null])
  // Puts the removed record back, as a tab that is behind might do.
  store({ ...stored })
  // Nothing is expected to change, so there is nothing to poll for, only a time to wait.
  await new Promise((resolve) => setTimeout(resolve, 300))
  expect(shown()).toEqual([null, null])
})

test('another account sees nothing of it, and the tab that was left behind can do nothing', async () => {
  const anna = await openTab('anna')
  await anna.timer.startTimer(60)
  // Opening the page for another person takes the ownership over, which empties Anna's tab too.
  const boris = await openTab('boris')
  expect(boris.timer.status.value).toBe('idle')
  await expect.poll(() => anna.timer.status.value).toBe('idle')
  // This start must have no effect, as the stored owner is no longer Anna.
  await anna.timer.startTimer(60)
  expect(readStored()).toBeNull()
  await boris.timer.startTimer(60)
  // Signing out in the tab left behind must not remove the timer of the present owner.
  await anna.signOut()
  expect(readStored()?.ownerId).toBe('boris')
  expect(anna.timer.status.value).toBe('idle')
})

test('signing out ends the timer in every tab; whoever comes back starts anew', async () => {
  const [first, second] = [await openTab('anna'), await openTab('anna')]
  await first.timer.startTimer(60)
  await first.signOut()
  await expect.poll(() => second.timer.status.value).toBe('idle')
  await second.timer.startTimer(60)
  // Signing in gave epoch 1 and signing out raised it to 2 without an owner, so the start in the
  // second tab stored nothing.
  expect([readStored(), readOwner()]).toEqual([null, { version: 2, ownerId: null, epoch: 2 }])

  const again = await openTab('anna')
  await again.timer.startTimer(60)
  // The second tab was not initialised again, yet it follows once its person is back.
  await expect.poll(() => second.timer.status.value).toBe('running')
})

describe('a page that opens finds', () => {
  const OWN = { version: 2, ownerId: 'anna', epoch: 3 }
  const PAUSED = { status: 'paused', endAt: null, pausedRemainingSeconds: 20 } as const

  // A pause of 10 minutes is kept, one of 24 hours exceeds the 4 hours of MEMORY. An end 200
  // seconds ago is still shown as completed, one 400 seconds ago is not.
  test.each<[string, Partial<RestTimerRecord>, string]>([
    ['a running timer', {}, 'running'],
    ['a paused one', { ...PAUSED, pausedAt: Date.now() - 600_000 }, 'paused'],
    ['one that was paused yesterday', { ...PAUSED, pausedAt: Date.now() - 86_400_000 }, 'idle'],
    ['one that ended 200 s ago', { endAt: Date.now() - 200_000 }, 'completed'],
    ['one that ended long ago', { endAt: Date.now() - 400_000 }, 'idle'],
    ['one that was completed', { status: 'completed', endAt: Date.now() - 1000 }, 'idle'],
    ['one that a page before found completed', { status: 'completed', endAt: null }, 'idle'],
    ['one from before a sign-out', { ownerEpoch: 2 }, 'idle'],
    ["somebody else's", { ownerId: 'boris' }, 'idle'],
    ['one of another version', JSON.parse('{ "version": 4 }'), 'idle'],
  ])('%s', async (_, changes, status) => {
    localStorage.setItem(OWNER, JSON.stringify(OWN))
    store(changes)
    const { timer, countTones } = await openTab('anna')
    expect(timer.status.value).toBe(status)
    // The state must also last, and an end that passed before the page opened must stay silent.
    await new Promise((resolve) => setTimeout(resolve, 600))
    expect([timer.status.value, countTones()]).toEqual([status, 0])
  })

  test('its person unconfirmed after an outage, and leaves everything as it is', async () => {
    localStorage.setItem(OWNER, JSON.stringify(OWN))
    store({})
    // The spread copies all keys and values, so the comparison notices any write.
    const stored = { ...localStorage }
    const { timer } = await openTab(null)
    expect({ ...localStorage }).toEqual(stored)
    await timer.initialize('anna')
    // Losing the confirmation later must not stop the timer or change the owner either.
    await timer.initialize(null)
    expect([timer.status.value, readOwner()]).toEqual(['running', OWN])
  })
})
