/*
 * Renders the overlay in a browser against a mocked `useRestTimer`, so it checks what the
 * components make of a state and not the timing itself. The refs behind the mock live at module
 * level, where a test can change them before or after rendering. They are shared by all tests
 * here, hence the reset in `beforeEach`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { computed, ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import RestTimerDock from './RestTimerDock.vue'
import RestTimerOverlay from './RestTimerOverlay.vue'
import type { RestTimerSignalStatus, RestTimerStatus } from './types'
import { useRestTimer } from './useRestTimer'

// Vitest hoists `vi.mock` above the imports, so the components get this mock as well. Its return
// value follows in `beforeEach`.
vi.mock('./useRestTimer', () => ({ useRestTimer: vi.fn<() => unknown>() }))
vi.mock('@/push/usePushNotifications', () => ({ usePushNotifications: () => ({}) }))

const keyboardOpen = ref(false)
// Keeps the module's other exports. The hoisted factory may refer to `keyboardOpen` because the
// ref is read only when the hook is called.
vi.mock('@/ui/keyboard', async (load) => ({
  ...(await load<object>()),
  useKeyboardOpen: () => keyboardOpen,
}))

/**
 * Serves as the default route and as the timer's `returnPath`, so `open()` without a path lands on
 * the workout that the rest belongs to.
 */
const WORKOUT = '/c/workout/1/2?date=2026-04-18'

const status = ref<RestTimerStatus>('idle')
const signalStatus = ref<RestTimerSignalStatus>('idle')
const remainingSeconds = ref(90)
const expanded = ref(false)
const startTimer = vi.fn<(seconds: number) => Promise<void>>()

/**
 * Derived from `status`, so that the mocked flags can't contradict it.
 */
const is = (wanted: RestTimerStatus) => computed(() => status.value === wanted)
const button = (name: string) => page.getByRole('button', { name, exact: true })
const pill = page.getByRole('timer')

beforeEach(() => {
  // `progress` and `displayTime` are constants here: changing `remainingSeconds` doesn't move
  // them.
  vi.mocked(useRestTimer, { partial: true }).mockReturnValue({
    status,
    isActive: computed(() => status.value !== 'idle'),
    isPaused: is('paused'),
    isCompleted: is('completed'),
    remainingSeconds,
    context: ref({ workoutScope: 'a', returnPath: WORKOUT, label: 'Жим лёжа' }),
    progress: computed(() => 25),
    displayTime: computed(() => '1:30'),
    expanded,
    signalStatus,
    showSignalHint: ref(false),
    soundEnabled: computed(() => true),
    wakeLockEnabled: computed(() => true),
    startTimer,
  })
  status.value = 'idle'
  signalStatus.value = 'idle'
  remainingSeconds.value = 90
  expanded.value = false
  keyboardOpen.value = false
})

async function open(path = WORKOUT) {
  const component = { render: () => null }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:path(.*)*', component }],
  })
  // Done before rendering, so that the overlay starts out with the final path.
  await router.push(path)
  await render(RestTimerOverlay, { global: { plugins: [router] } })
  return router
}

// An open keyboard hides a running timer but not a completed one.
test.each([
  { state: 'idle', keyboard: false, isShown: false },
  { state: 'running', keyboard: false, isShown: true },
  { state: 'running', keyboard: true, isShown: false },
  { state: 'completed', keyboard: true, isShown: true },
] as const)('$state, keyboard $keyboard: the pill is there: $isShown', async (given) => {
  status.value = given.state
  keyboardOpen.value = given.keyboard
  await open()
  expect(pill.query() !== null).toBe(given.isShown)
})

test('the timer stands where the page has a place for it, and covers nothing there', async () => {
  status.value = 'running'
  await open()
  // Looks the pill up at each call, so it still works if the element is rendered anew elsewhere.
  const getBottom = () => pill.element().getBoundingClientRect().bottom
  const floating = getBottom()
  // Mounting the dock gives the pill its place. This `page` hides the imported one within the
  // test; `pill` was made from the imported one and is unaffected.
  const page = await render(RestTimerDock)
  const place = page.container.firstElementChild
  await expect.poll(() => place?.contains(pill.element())).toBe(true)
  expect(place?.getBoundingClientRect().height).toBe(54)
  await page.unmount()
  await expect.poll(getBottom).toBe(floating)
})

test('a screen reader hears the end, and nothing before', async () => {
  status.value = 'running'
  await open()
  // Screen readers announce changes in a live region reliably only if it was there before. So the
  // region is collected while empty, and the same node is watched for the text.
  const news = [...document.querySelectorAll('[aria-live=polite]')]
  expect(news.map(({ textContent }) => textContent?.trim())).toEqual([''])
  status.value = 'completed'
  await expect.poll(() => news[0]?.textContent?.trim()).toBe('Отдых окончен')
})

test('from other pages there is a way back to the workout', async () => {
  status.value = 'paused'
  // Differs from `returnPath` in the date alone, which already makes it another page.
  const router = await open('/c/workout/1/2?date=2026-04-17')
  await button('Открыть таймер отдыха').click()
  await button('Вернуться к тренировке').click()
  await expect.poll(() => router.currentRoute.value.fullPath).toBe(WORKOUT)
  expect(expanded.value).toBe(false)
  await expect.element(button('Вернуться к тренировке')).not.toBeInTheDocument()
})

test('the last seconds can be added to, not taken from', async () => {
  status.value = 'running'
  // 5 s is the shortest rest, so there is nothing left to take away.
  remainingSeconds.value = 5
  expanded.value = true
  await open()
  await expect.element(button('−15 сек')).toBeDisabled()
  await expect.element(button('+15 сек')).toBeEnabled()
})

// Typed times are held between 5 and 3600 s: 2 is raised to 5, 4000 is cut to 3600, and an empty
// field gives 5.
test.each([
  { typed: '', seconds: 5 },
  { typed: '2', seconds: 5 },
  { typed: '75', seconds: 75 },
  { typed: '4000', seconds: 3600 },
])('"$typed" typed as the time starts $seconds s', async ({ typed, seconds }) => {
  expanded.value = true
  await open()
  const field = page.getByLabelText('Своё время')
  await field.fill(typed)
  await button('Запустить').click()
  // Compares the whole list of calls, so those of an earlier case must be cleared by now.
  expect(startTimer.mock.calls).toEqual([[seconds]])
  await expect.element(field).toHaveValue(String(seconds))
})

test.each([
  { signal: 'idle', device: '', text: 'Фоновый сигнал выключен', action: 'Включить' },
  { signal: 'ready', device: '', text: 'Фоновый сигнал включён', action: null },
  { signal: 'best-effort', device: '', text: /задержать/, action: 'Разрешить точный' },
  { signal: 'unsupported', device: 'iPhone', text: /экран «Домой»/, action: null },
] as const)('signal $signal $device: $action', async ({ signal, device, text, action }) => {
  // Has to be in place before rendering, as the hint for an unsupported signal depends on the
  // device.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(device)
  signalStatus.value = signal
  expanded.value = true
  await open()
  await page.getByRole('button', { name: /^Звук и уведомления/ }).click()
  await expect.element(page.getByText(text)).toBeVisible()
  // `query` gives null at once for an absent button. The visible text awaited above shows that the
  // panel has opened by then.
  const offered = ['Включить', 'Разрешить точный'].filter((name) => button(name).query())
  expect(offered).toEqual(action ? [action] : [])
})
