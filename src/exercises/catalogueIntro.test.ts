/*
 * Checks that the layout fills the query cache in advance and that pickers mounted later read from
 * it. Both components get the same query client, which is how the loaded catalogue passes from one
 * to the other. The first load fails on purpose, to show that the next change of `enabled` to true
 * starts another.
 */
import { QueryClient, VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent, h, nextTick, ref } from 'vue'

import { exercisesApi, systemExercisesApi } from './api'
import { prefetchExerciseCatalogIntro, useExerciseCatalogIntro } from './catalogue'

test('the catalogue is loaded ahead once, and pickers find it there', async () => {
  const page = { items: [], totalCount: 0, pageSize: 50 }
  // The rejection serves the first call only; later calls get the page set on the next line. One
  // failed list is enough to fail the whole catalogue, as both are awaited together.
  const own = vi.spyOn(exercisesApi, 'getExercises').mockRejectedValueOnce(new Error('away'))
  own.mockResolvedValue(page)
  vi.spyOn(systemExercisesApi, 'getSystemExercises').mockResolvedValue(page)

  const isIdle = ref(false)
  const Layout = defineComponent(() => {
    prefetchExerciseCatalogIntro({ enabled: isIdle })
    return () => h('main')
  })
  const Picker = defineComponent(() => {
    const { data } = useExerciseCatalogIntro()
    return () => h('p', data.value ? 'Каталог загружен' : 'Загружаем каталог')
  })
  // Without retries, a second call can come only from a second start, not from the query repeating
  // itself.
  const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false } } })
  const plugins: [[typeof VueQueryPlugin, object]] = [[VueQueryPlugin, { queryClient }]]
  await render(Layout, { global: { plugins } })
  expect(own).not.toHaveBeenCalled()

  isIdle.value = true
  await expect.poll(() => queryClient.getQueryCache().getAll()[0]?.state.status).toBe('error')
  // The failure alone starts nothing, because the flag that it resets is not reactive. The effect
  // runs again when `isIdle` changes.
  isIdle.value = false
  await nextTick()
  isIdle.value = true
  await expect.poll(() => queryClient.getQueryCache().getAll()[0]?.state.status).toBe('success')

  // Both pickers mount within the catalogue's stale time, so neither asks the service again.
  for (const _ of ['first', 'second']) {
    const picker = await render(Picker, { global: { plugins } })
    await expect.element(picker.getByText('Каталог загружен')).toBeVisible()
    await picker.unmount()
  }
  // One failed call and one successful one.
  expect(own).toHaveBeenCalledTimes(2)
})
