/*
 * Checks the entry of calories and macros in a real browser, first in the group of fields alone
 * and then in the wizard's step. The first test follows typed text into the `macro` state and the
 * check for missing numbers; the second follows the form's updates through a parent that holds the
 * model.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'

import { checkTyping } from '@/ui/useTypedNumber'

import MacroInputsGroup from './MacroInputsGroup.vue'
import NutritionStepForm from './NutritionStepForm.vue'
import { useMacroCalculation } from './useMacroCalculation'

const field = (name: string) => page.getByRole('spinbutton', { name })
const button = (name: string) => page.getByRole('button', { name })

test('Targets typed by keyboard alone are the ones that are kept', async () => {
  const macro = useMacroCalculation()
  const { container } = await render(MacroInputsGroup, {
    props: { macro, showCalorieAdjust: true },
  })
  await expect.element(button('Refeed +15%')).toBeDisabled()
  await field('Калории').click()
  // A decimal comma is accepted, so '172,5' becomes 172.5. The empty last entry leaves the carbs
  // at null.
  for (const typed of ['2000', '172,5', '70', '']) {
    // The old content is deleted first, and Tab leads to the next field, so the values must stand
    // in the order of the fields.
    await userEvent.keyboard(`{Control>}a{/Control}{Delete}${typed}`)
    await userEvent.tab()
  }
  const { calories, protein, fat, carbs } = macro
  expect({ calories, protein, fat, carbs }).toEqual({
    calories: 2000,
    protein: 172.5,
    fat: 70,
    carbs: null,
  })

  // An empty field fails the check and gets the focus, which is why the '0' below needs no click.
  // Zero counts as a number.
  expect(checkTyping(container)).toBe(false)
  await expect.element(field('Углеводы')).toHaveFocus()
  await expect.element(page.getByText('Введите число')).toBeVisible()
  await userEvent.keyboard('0')
  expect(checkTyping(container)).toBe(true)
})

test('The step of the wizard changes its model as a whole', async () => {
  const model = ref({
    calories: 2000,
    protein: null,
    fat: null,
    carbs: null,
    recommendations: 'Вода',
  })
  const skip = ref(false)
  const Step = defineComponent(
    () => () =>
      h(NutritionStepForm, {
        modelValue: model.value,
        'onUpdate:modelValue': (next) => (model.value = next as typeof model.value),
        skip: skip.value,
        'onUpdate:skip': (next) => (skip.value = next),
      }),
  )
  await render(Step)
  // At 4, 9 and 4 kcal per gram these are 25, 70 and 5% of 2000 kcal: 500 / 4 = 125, 1400 / 9 ≈
  // 156 and 100 / 4 = 25.
  await button('Кето').click()
  expect(model.value).toEqual({
    calories: 2000,
    protein: 125,
    fat: 156,
    carbs: 25,
    recommendations: 'Вода',
  })
  await page.getByRole('switch', { name: 'Рассчитать калории' }).click()
  // Calculated from the rounded grams: 125 × 4 + 156 × 9 + 25 × 4 = 2004, not the 2000 from
  // before.
  await expect.element(field('Калории')).toHaveValue('2004')
  await expect.element(field('Калории')).toHaveAttribute('readonly')
  await page.getByRole('switch', { name: 'Пропустить' }).click()
  await expect.element(field('Калории')).not.toBeInTheDocument()
  expect(model.value.calories).toBe(2004)
})
