/*
 * Drives the picker the way a person does, through the trigger, the calendar dialog and the clear
 * button, all found by their accessible names. The rendered parent records each emitted date and
 * passes it back as a prop, so the trigger's text shows the whole round trip. Dates travel as
 * YYYY-MM-DD strings, and an empty string means that the date was taken away.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h, reactive } from 'vue'

import { travelTo } from '@/testing/travel'

import DatePicker from './DatePicker.vue'

interface Props {
  modelValue?: string
  min?: string
  max?: string
  disabled?: boolean
  clearable?: boolean
}

/** Renders a picker whose parent stores the date, like a form. */
async function renderPicker(given: Props) {
  // A reactive copy, so that a test can change a prop after rendering, as the one about disabling
  // does.
  const props = reactive({ ...given })
  const emitted: (string | undefined)[] = []
  const screen = await render({
    render: () =>
      h(DatePicker, {
        ...props,
        ariaLabel: 'Дата замера',
        'onUpdate:modelValue': (date) => {
          // The list tells an emitted empty string from no emission at all, which the trigger's
          // text can't.
          emitted.push(date)
          props.modelValue = date
        },
      }),
  })
  return { props, emitted, trigger: screen.getByRole('button', { name: 'Дата замера' }) }
}

/**
 * Locators search only when they are used, so these can be defined before anything is rendered.
 */
const day = (name: string) => page.getByRole('button', { name })
const calendar = page.getByRole('dialog')
const clear = page.getByRole('button', { name: 'Очистить' })

test('a chosen day is told as YYYY-MM-DD and closes the calendar', async () => {
  const { emitted, trigger } = await renderPicker({ modelValue: '2024-03-18' })
  await expect.element(trigger).toHaveTextContent('18 мар. 2024 г.')
  await trigger.click()
  // The title and the weekday headings run together in the text content; the week begins on
  // Monday.
  await expect.element(calendar).toHaveTextContent('март 2024 г.ПНВТСРЧТПТСБВС')
  await day('вторник, 5 марта').click()
  await expect.element(calendar).not.toBeInTheDocument()
  await expect.element(trigger).toHaveTextContent('5 мар. 2024 г.')
  expect(emitted).toEqual(['2024-03-05'])
})

test('days keep their names and weekdays for whoever travels', async () => {
  const { trigger } = await renderPicker({ modelValue: '2024-03-01' })
  // The zones lie on both sides of UTC. If the date were read as midnight UTC, 1 March would turn
  // into 29 February in New York.
  for (const timeZone of ['Europe/Moscow', 'Asia/Vladivostok', 'America/New_York']) {
    await travelTo(timeZone)
    await trigger.click()
    await expect.element(calendar).toHaveTextContent('март 2024 г.ПНВТСРЧТПТСБВС')
    await expect.element(day('пятница, 1 марта')).toHaveFocus()
    // Closed before the next round, so that the calendar is opened afresh in each zone.
    await userEvent.keyboard('{Escape}')
    await expect.element(calendar).not.toBeInTheDocument()
  }
})

test('with the keyboard, the calendar begins at the chosen day', async () => {
  const { emitted, trigger } = await renderPicker({ modelValue: '2024-03-18' })
  await trigger.click()
  // The arrow key counts from the focused day, so focus must have arrived first: one step from the
  // 18th gives the 19th.
  await expect.element(day('понедельник, 18 марта')).toHaveFocus()
  await userEvent.keyboard('{ArrowRight}{Enter}')
  // Polled, so the emission may come after the key presses have returned.
  await expect.poll(() => emitted).toEqual(['2024-03-19'])
})

test('choosing the same day again takes the date away and leaves the calendar open', async () => {
  const { emitted, trigger } = await renderPicker({ modelValue: '2024-03-05' })
  await trigger.click()
  await day('вторник, 5 марта').click()
  await expect.element(trigger).toHaveTextContent('Выберите дату')
  await expect.element(calendar).toBeVisible()
  expect(emitted).toEqual([''])
})

// With `clearable` off, the same click closes the calendar and emits nothing.
test('a date that must be there stays when its day is chosen again', async () => {
  const { emitted, trigger } = await renderPicker({ modelValue: '2024-03-05', clearable: false })
  await trigger.click()
  await day('вторник, 5 марта').click()
  await expect.element(calendar).not.toBeInTheDocument()
  await expect.element(trigger).toHaveTextContent('5 мар. 2024 г.')
  expect(emitted).toEqual([])
})

// The second value has the right shape but names a day that doesn't exist, and the third has the
// wrong shape. With no date there is nothing to clear either.
test.each(['', '2024-02-30', '05.03.2024'])('"%s" is no date', async (modelValue) => {
  const { trigger } = await renderPicker({ modelValue })
  await expect.element(trigger).toHaveTextContent('Выберите дату')
  await expect.element(clear).not.toBeInTheDocument()
})

test('days outside the bounds cannot be chosen', async () => {
  const { emitted, trigger } = await renderPicker({ min: '2024-03-05', max: '2024-03-20' })
  await trigger.click()
  // Without a date, the calendar opens at the first month with selectable days.
  await expect.element(day('понедельник, 4 марта')).toHaveAttribute('aria-disabled', 'true')
  await expect.element(day('четверг, 21 марта')).toHaveAttribute('aria-disabled', 'true')
  // `force` skips the wait for an enabled element, which would not end here. That this click chose
  // nothing is proved by the single emission at the end.
  await day('понедельник, 4 марта').click({ force: true })
  // The whole of February lies before `min`.
  await expect.element(page.getByRole('button', { name: 'Предыдущий месяц' })).toBeDisabled()
  // The upper bound itself can be chosen.
  await day('среда, 20 марта').click()
  expect(emitted).toEqual(['2024-03-20'])
})

test('the date is cleared without opening the calendar', async () => {
  const { emitted, trigger } = await renderPicker({ modelValue: '2024-03-05' })
  await clear.click()
  // The clear button disappears together with the date, so focus has to move to something that
  // remains.
  await expect.element(trigger).toHaveFocus()
  await expect.element(clear).not.toBeInTheDocument()
  await expect.element(calendar).not.toBeInTheDocument()
  expect(emitted).toEqual([''])
})

test('a picker that gets disabled closes and cannot be cleared', async () => {
  const { props, trigger } = await renderPicker({ modelValue: '2024-03-05' })
  await trigger.click()
  await expect.element(calendar).toBeVisible()
  props.disabled = true
  await expect.element(calendar).not.toBeInTheDocument()
  await expect.element(trigger).toBeDisabled()
  // The date is still set; the button is gone because the picker is disabled.
  await expect.element(clear).not.toBeInTheDocument()
})
