/*
 * Checks both forms of the message: an alert with a heading and a retry button when there is no
 * data, and a status line when older data is still on the page.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'

import QueryErrorState from './QueryErrorState.vue'

test('without data: says what failed and lets people try again', async () => {
  const screen = await render(QueryErrorState)
  await expect
    .element(screen.getByRole('alert').getByRole('heading', { level: 2 }))
    .toHaveTextContent('Не удалось загрузить данные')

  await screen.getByRole('button', { name: 'Повторить' }).click()
  expect(screen.emitted('retry')).toHaveLength(1)

  // During a retry the button changes its label and is disabled, so a second request can't be
  // started.
  await screen.rerender({ retrying: true })
  await expect.element(screen.getByRole('button', { name: 'Загружаем…' })).toBeDisabled()
})

test('with older data: a plain row that leaves the data the stage', async () => {
  const screen = await render(QueryErrorState, { props: { hasData: true } })
  await expect
    .element(screen.getByRole('status'))
    .toHaveTextContent('Не удалось обновить данные. Показана сохранённая версия.')
  // A heading would compete with those of the data that stays visible.
  await expect.element(screen.getByRole('heading')).not.toBeInTheDocument()
})
