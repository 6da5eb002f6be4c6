/*
 * Mounts a component whose input always counts as changed and whose write never settles, then
 * checks on a faked clock that the question comes only after the wait has run out.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { defineComponent, h } from 'vue'

import { ConfirmDialog } from './confirm'
import { useUnsavedInput } from './useUnsavedInput'

afterEach(() => void vi.useRealTimers())

test('a write that doesn’t end holds people up for ten seconds, then they are asked', async () => {
  const mayLeave = vi.fn<() => Promise<boolean>>()
  const form = defineComponent(() => {
    const getSaving = () => new Promise(() => undefined)
    mayLeave.mockImplementation(
      useUnsavedInput({ isChanged: () => true, getSaving, giveUp: () => undefined }),
    )
    return () => h(ConfirmDialog)
  })
  await render(form)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const leaving = mayLeave()
  // 9900 ms stays below the limit of 10 000; the next 200 ms bring the clock to 10 100, just past
  // it.
  await vi.advanceTimersByTimeAsync(9900)
  expect(page.getByRole('alertdialog').elements()).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(200)
  vi.useRealTimers()
  await page.getByRole('button', { name: 'Закрыть' }).click()
  await expect(leaving).resolves.toBe(true)
})
