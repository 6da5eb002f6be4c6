/*
 * Feeds the view with query states and checks which of the loading, failure, note, data and empty
 * texts appear, and that the retry button asks again once. The first test sets the states by hand;
 * the second gets its state from two joined queries.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { ref } from 'vue'

import { joinQueries } from '@/core/joinQueries'

import QueryView from './QueryView.vue'

const failure = 'Не удалось загрузить данные'
const note = 'Не удалось обновить данные. Показана сохранённая версия.'

// Each row holds a name, the fields that differ from an idle query, and the expected texts. An
// empty list counts as "nothing there" only without an error; with one, the failure is shown
// instead.
test.each([
  ['an answer on its way', {}, ['Загрузка']],
  ['the first answer failed', { isError: true, errorUpdateCount: 1 }, [failure]],
  [
    'asked once more after a failure',
    { errorUpdateCount: 1, isFetching: true },
    [failure, 'Загружаем…'],
  ],
  ['no connection and nothing stored', { isPaused: true }, [failure]],
  ['an answer', { data: ['Жим'] }, ['Жим']],
  ['an old answer', { data: ['Жим'], isError: true, errorUpdateCount: 1 }, [note, 'Жим']],
  ['no items', { data: [] }, ['Пусто']],
  ['none before, and now a failure', { data: [], isError: true, errorUpdateCount: 1 }, [failure]],
  ['none at all', { data: null }, ['Пусто']],
])('%s', async (_, state, shown) => {
  const refetch = vi.fn<() => void>()
  // `data` starts as an empty ref, which means no answer yet, whereas null in a row is an answer.
  // The row is spread last so that it overrides these defaults.
  const query = {
    data: ref<string[] | null>(),
    isError: false,
    isFetching: false,
    isPaused: false,
    errorUpdateCount: 0,
    refetch,
    ...state,
  }
  const screen = await render(QueryView<string[] | null>, {
    props: { query },
    slots: { default: ({ data }: { data: string[] }) => data.join(), empty: 'Пусто' },
  })
  const texts = ['Загрузка', failure, 'Загружаем…', note, 'Жим', 'Пусто']
  const { textContent } = screen.container
  // The filter keeps the order of `texts`, so the rows must list their texts in that order; a
  // surplus text fails as well as a missing one.
  expect(texts.filter((text) => textContent?.includes(text))).toEqual(shown)

  const retry = screen.getByRole('button', { name: 'Повторить' })
  // Rows without a failure have no retry button, and during a repeated request it has another
  // name, so those rows end here.
  if (retry.elements().length === 0) return
  await retry.click()
  expect(refetch).toHaveBeenCalledOnce()
})

test('an old empty list that joined queries could not refresh is told as a failure', async () => {
  const refetch = vi.fn<() => Promise<void>>()
  const idle = { isFetching: ref(false), isPaused: ref(false), refetch }
  const list = { ...idle, data: ref([]), isError: ref(true), errorUpdateCount: ref(1) }
  const record = { ...idle, data: ref(), isError: ref(false), errorUpdateCount: ref(0) }
  const query = joinQueries(ref(null), [list, record])
  const screen = await render(QueryView<null>, { props: { query }, slots: { empty: 'Пусто' } })
  await expect.element(screen.getByText(failure)).toBeVisible()
  await screen.getByRole('button', { name: 'Повторить' }).click()
  // Both queries share this function, so a single call shows that retrying didn't ask both of them
  // again.
  expect(refetch).toHaveBeenCalledOnce()
})
