/*
 * Mounts the picker's two filter components in a browser and checks the events they emit: the
 * region chips act as a single choice, and typed text and chosen regions are passed on unaltered.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'

import ExercisePickerFilters from './ExercisePickerFilters.vue'
import ExerciseRegionFilter from './ExerciseRegionFilter.vue'

test('one region is chosen at a time, and "Все" means none', async () => {
  const screen = await render(ExerciseRegionFilter, { props: { modelValue: 'back' } })
  const group = screen.getByRole('group', { name: 'Группа мышц' })
  const pressed = group.getByRole('button', { pressed: true })
  await expect.element(pressed).toHaveTextContent('Спина')
  expect(group.element().textContent).toBe('ВсеГрудьСпинаПлечиРукиНогиКор')

  // Clicking the chosen chip emits its own id again instead of clearing it; "Все" emits
  // `undefined`.
  await pressed.click()
  await screen.getByRole('button', { name: 'Все' }).click()
  expect(screen.emitted('update:modelValue')).toEqual([['back'], [undefined]])

  // Locators are resolved on each use, so after the new props `pressed` finds the "Все" chip, no
  // longer "Спина".
  await screen.rerender({ modelValue: undefined, disabled: true })
  await expect.element(pressed).toHaveTextContent('Все')
  await expect.element(pressed).toBeDisabled()
})

test('every keystroke and every chip reaches the picker as it is', async () => {
  const screen = await render(ExercisePickerFilters)
  await screen.getByRole('searchbox', { name: 'Поиск упражнений' }).fill(' жим ')
  expect(screen.emitted('update:searchQuery')).toEqual([[' жим ']])
  await screen.getByRole('button', { name: 'Кор' }).click()
  expect(screen.emitted('update:muscleRegion')).toEqual([['core']])
})
