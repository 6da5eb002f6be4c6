/*
 * Checks `useDiaryDate` with a router on memory history, a clock set by the test and dialog
 * elements in the document. `open` sets the clock, enters the address and renders a component that
 * just calls the composable; the tests then move the time or set the date and read the date and
 * the address. `isAdding` is shared by the tests, so the first one sets it back to false.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent, nextTick, ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { useDiaryDate } from './useDiaryDate'

const MINUTE = 60_000
const isAdding = ref(false)

async function open(address: string, now: string, history = createMemoryHistory()) {
  // Timeouts aren't in the list and keep running for real.
  vi.useFakeTimers({ now: new Date(now), toFake: ['Date', 'setInterval', 'clearInterval'] })
  const shown: ReturnType<typeof useDiaryDate>[] = []
  const component = defineComponent(() => {
    shown.push(useDiaryDate(() => isAdding.value))
    return () => null
  })
  const routes = [{ path: '/', component }]
  const router = createRouter({ history, routes })
  // Resolved first, since the history state can be passed along with a location object but not
  // with a plain string.
  const { path, query } = router.resolve(address)
  await router.replace({ path, query, state: history.state }) // browsers keep it when they reload
  await render(component, { global: { plugins: [router] } })
  const [diary] = shown
  if (!diary) throw new Error('Nothing is shown')
  return { diary, router }
}

test('the diary goes on at midnight, but not below what was begun the day before', async () => {
  // Thirty seconds before midnight, so advancing by one minute reaches the 17th.
  const { diary } = await open('/', '2026-04-16T23:59:30+03:00')
  const openDialog = () => {
    const dialog = document.body.appendChild(document.createElement('div'))
    dialog.role = 'dialog'
    return dialog
  }
  isAdding.value = true
  const search = openDialog()
  vi.advanceTimersByTime(MINUTE)
  await nextTick()
  // No dialog is in the document now, so `isAdding` alone holds the new day back.
  search.remove() // the next dialog is loading
  await nextTick()
  const amount = openDialog()
  // The reverse case: the flag is off, and the open dialog alone holds the new day back.
  isAdding.value = false
  await nextTick()
  expect(diary.date.value).toBe('2026-04-16')
  // The element stays in the document, so the change of its attribute has to be enough to let the
  // new day in.
  amount.dataset.state = 'closed' // it still fades out
  await nextTick()
  expect([diary.date.value, diary.maxDate.value]).toEqual(['2026-04-17', '2026-04-24'])
})

test('the address names every day but today, which would be another one tomorrow', async () => {
  // `from=push` shows that other parameters survive each change of the date.
  const { diary, router } = await open('/?date=2026-04-15&from=push', '2026-04-16T12:00+03:00')
  const getAddress = () => router.currentRoute.value.fullPath
  expect(diary.date.value).toBe('2026-04-15')
  diary.date.value = '2026-04-16'
  await vi.waitFor(() => expect(getAddress()).toBe('/?from=push'))
  diary.date.value = '2026-04-17'
  await vi.waitFor(() => expect(getAddress()).toBe('/?from=push&date=2026-04-17'))
  expect(diary.date.value).toBe('2026-04-17')
})

test('a planned day that has come goes on with the calendar, also after a reload', async () => {
  const history = createMemoryHistory()
  const planned = '/?date=2026-04-17'
  const { diary } = await open(planned, '2026-04-15T20:00+03:00', history)
  // The reload below relies on this mark, so it has to be in the history first.
  await vi.waitFor(() => expect(history.state.plannedDate).toBe('2026-04-17'))
  vi.setSystemTime(new Date('2026-04-16T08:00+03:00'))
  vi.advanceTimersByTime(MINUTE)
  await nextTick()
  // On the 16th the planned day is still ahead and stays selected.
  expect([diary.today.value, diary.date.value]).toEqual(['2026-04-16', '2026-04-17'])

  // The same history with a new router acts as the reload. The 17th has passed by now, but it was
  // marked as planned, so today is shown instead.
  const reloaded = await open(history.location, '2026-04-18T08:00+03:00', history)
  await vi.waitFor(() => expect(reloaded.router.currentRoute.value.fullPath).toBe('/'))
  expect(reloaded.diary.date.value).toBe('2026-04-18')
  // Setting a past day clears the mark, so this time the 17th stays.
  reloaded.diary.date.value = '2026-04-17' // on purpose
  await vi.waitFor(() => expect(reloaded.router.currentRoute.value.fullPath).toBe(planned))
  expect(reloaded.diary.date.value).toBe('2026-04-17')
})

test('a planned day that is opened on its date by a sign-in goes on with the calendar, too', async () => {
  // The history holds no mark here; an address that names today has to be enough to follow the
  // calendar.
  const { diary } = await open('/?date=2026-04-16', '2026-04-16T23:59:30+03:00')
  vi.advanceTimersByTime(MINUTE)
  await vi.waitFor(() => expect(diary.date.value).toBe('2026-04-17'))
})
