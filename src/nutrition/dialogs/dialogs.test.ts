/*
 * Opens the nutrition dialogs and the day view in a browser page against a fake service, and
 * checks what they show and send. A test first puts the answers it needs into `answers`, mounts a
 * component with `open`, acts on it by role and label, and then compares the page or `writes`.
 * Both records are shared by the tests and made anew before each one, so answers must be set
 * inside a test and before the request that needs them.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, reactive, ref, type Component } from 'vue'

import { createAppQueryClient } from '@/core/queryClient'
import { deviceValues } from '@/core/webStorage'
import { toFoodItem, type CatalogItem } from '@/domain/food'
import { toDiaryDay, type DiaryEntry } from '@/domain/foodDiary'
import { startFakeService } from '@/testing/fakeService'

import DiaryDayView from '../day/DiaryDayView.vue'
import { clientScope, provideDiaryScope } from '../scope'
import CorrectFoodDialog from './CorrectFoodDialog.vue'
import CustomFoodDialog from './CustomFoodDialog.vue'
import DailyTotalDialog from './DailyTotalDialog.vue'
import EditDiaryEntryAmountDialog from './EditDiaryEntryAmountDialog.vue'

const date = '2027-03-09'

/**
 * 300 kcal in 200 g make 150 kcal per 100 g, and 34 g of protein make 17 g. The tests below rely
 * on these figures.
 */
const entry: DiaryEntry = {
  id: 'e',
  foodId: 'curd',
  foodName: 'Творог 5 %',
  foodBrand: 'Ясный луг',
  amountGrams: 200,
  amountUnit: 'g',
  sourceLayer: 'firstParty',
  mealType: 'Snack',
  consumedAt: '2027-03-09T09:00:00Z',
  createdByTrainerId: null,
  calories: 300,
  protein: 34,
  fat: 10,
  carbs: 6,
}

const ownCurd: Partial<CatalogItem> = {
  catalogItemId: 'own',
  names: { ru: 'Творог 5 %', en: null, th: null },
  macrosPer100: { calories: 121, protein: 17, fat: 5, carbs: 3, fiber: null },
}

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const field = (name: string) => page.getByRole('spinbutton', { name })

/** Write requests, such as "POST my/food/custom", with their bodies. */
let writes: [request: string, body: unknown][]
/** Answers by request. Other write requests succeed. */
let answers: Record<string, () => unknown>

// Removing the stored basis matters because one test chooses "per serving", and that choice would
// otherwise be proposed to the tests after it.
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  deviceValues.remove('palvano:food-diary:custom-food-basis')
  writes = []
  answers = {}
  await startFakeService(async (request) => {
    // Keeps what follows the version in the URL: a POST to an address ending in
    // `/v1.0/my/food/custom` becomes "POST my/food/custom".
    const name = `${request.method} ${request.url.split(/v\d\.0\//)[1]}`
    const body = await request.text()
    // An empty body stays an empty string, since `JSON.parse('')` would throw.
    if (request.method !== 'GET') writes.push([name, body && JSON.parse(body)])
    // The answer is a function so that each request gets a new `Response`, whose body can be read
    // only once. A GET without an answer also gets the empty 204.
    return answers[name]?.() ?? new Response(null, { status: 204 })
  })
})

/**
 * The scope is provided by a parent component because a component can't inject what it provides
 * itself. `props` is read inside the render function, so changes to a reactive object reach the
 * open dialog.
 */
async function open(dialog: Component, props: object): Promise<void> {
  const host = defineComponent(() => {
    provideDiaryScope(clientScope)
    return () => h(dialog, props)
  })
  const queryClient = createAppQueryClient()
  await render(host, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
}

test('a recipe typed by keyboard alone stands in its meal', async () => {
  answers['POST my/food/custom'] = () => Response.json('pancakes')
  const onCreated = vi.fn()
  await open(CustomFoodDialog, { open: true, mealTypeId: 3, date, onCreated })
  await button('На порцию').click()
  await page.getByRole('textbox', { name: 'Название' }).click()
  // The number of tabs is part of the check: a field or button added between these inputs breaks
  // the test. The unit typed after 180 must not spoil the number.
  await userEvent.keyboard('Сырники{Tab}{Tab}{Tab}{Tab}420{Tab}180 г{Tab}{Tab}{Tab}')
  await userEvent.keyboard('28,1{Tab}16{Tab}41{Enter}')
  await vi.waitFor(() => expect(onCreated).toHaveBeenCalledOnce())

  // Months count from 0, so 2 is March. The entry is expected at noon local time of the chosen
  // day.
  const consumedAt = new Date(2027, 2, 9, 12).toISOString()
  // The order counts, since the entry needs the id that the first request returns. Values of the
  // 180 g serving are sent per 100 g: 420 × 100 / 180 = 233.33 and 28.1 × 100 / 180 = 15.61.
  expect(writes).toEqual([
    [
      'POST my/food/custom',
      {
        name: 'Сырники',
        brand: null,
        calories: 233.33,
        protein: 15.61,
        fat: 8.89,
        carbs: 22.78,
        fiber: null,
        servingGrams: 180,
        quantityUnit: 'g',
      },
    ],
    [
      'POST my/food-diary/entries',
      { catalogItemId: 'pancakes', amount: 180, amountUnit: 'g', mealTypeId: 3, consumedAt },
    ],
  ])
  expect(onCreated.mock.lastCall?.[0]).toMatchObject({
    food: { id: 'pancakes', calories: 233.33, servingAmount: 180 },
    addedToDiary: true,
  })
})

test('an amount is previewed, rounded and kept within its limits', async () => {
  const onClose = vi.fn()
  await open(EditDiaryEntryAmountDialog, { entry, onClose })
  const save = button('Сохранить')
  await expect.element(field('Количество, г')).toHaveFocus()
  await expect.element(save).toBeDisabled()
  // Rounded to tenths, both amounts would land on a permitted limit, 0.1 and 5000. The faults show
  // that the amount is checked as typed, before rounding.
  for (const [typed, fault] of [
    ['0,05', 'Введите количество не меньше 0,1'],
    ['5000,04', 'Максимальное количество — 5000'],
  ] as const) {
    await field('Количество, г').fill(typed)
    await expect.element(page.getByText(fault)).toBeVisible()
    await expect.element(save).toBeDisabled()
  }
  // The field still has the focus after `fill`, so the shortcut replaces its text. 100.04 is
  // previewed as 150 kcal and sent as 100.
  await userEvent.keyboard('{Control>}a{/Control}100,04')
  await expect.element(page.getByText('150', { exact: true })).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledOnce())
  expect(writes).toEqual([['PATCH my/food-diary/entries/e/amount', { amount: 100 }]])
})

test('a corrected card is made once, however often its entry fails to take it, and gets the star', async () => {
  // Closing the dialog clears the entry, and this makes the host render it without one, as a
  // parent screen would.
  const shown = ref<DiaryEntry | null>(entry)
  answers['GET my/food/curd'] = () => new Response(null, { status: 404 })
  answers['GET my/food/own'] = () => Response.json(ownCurd)
  answers['POST my/food/custom'] = () => Response.json('own')
  // The old food is a favourite, so the star has to pass to the new card.
  answers['GET my/food/favorites'] = () =>
    Response.json([{ food: { ...ownCurd, catalogItemId: 'curd' }, favoritedOnUtc: '' }])
  const relink = 'PATCH my/food-diary/entries/e/food'
  // The new card can be created, but linking the entry to it fails until this answer is deleted.
  answers[relink] = () => new Response(null, { status: 500 })
  const dialog = () =>
    h(EditDiaryEntryAmountDialog, { entry: shown.value, onClose: () => (shown.value = null) })
  await open(dialog, {})

  await button('Исправить КБЖУ продукта').click()
  await expect.element(field('Калории')).toHaveValue('150') // from the entry, since the food was deleted
  await field('Калории').fill('121')
  await button('Сохранить исправление').click()
  await expect.element(page.getByText('Карточка сохранена. Не удалось')).toBeVisible()
  // The card already exists by now, so its values are locked and the retry may only repeat the
  // link.
  await expect.element(field('Калории')).toBeDisabled()

  delete answers[relink]
  await button('Повторить обновление записи').click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  // One creation and two links: the retry reuses the card. The new card gets its star before the
  // old one loses it, and neither happens until the link has succeeded.
  expect(writes.map(([request]) => request)).toEqual([
    'POST my/food/custom',
    relink,
    relink,
    'POST my/food/own/favorite',
    'DELETE my/food/curd/favorite',
  ])
  expect(writes[0]?.[1]).toMatchObject({ calories: 121, protein: 17, servingGrams: null })
})

test('the values of a card are rounded, and its missing serving is empty, in a correction', async () => {
  const macrosPer100 = { calories: 121, protein: 50 / 3, fat: 5, carbs: 3, fiber: null }
  // The round trip through JSON gives the plain data a service would send, and its untyped result
  // lets the partial card pass as a whole one.
  const answer: CatalogItem = JSON.parse(JSON.stringify({ ...ownCurd, macrosPer100 }))
  await open(CorrectFoodDialog, { open: true, food: toFoodItem(answer) })
  await expect.element(field('Белки, г')).toHaveValue('16,67')
  await expect.element(field('Порция')).toHaveValue('')
})

test('a total is for the day on which it was begun, whatever comes meanwhile', async () => {
  const total = { calories: 1500, protein: null, fat: null, carbs: null }
  const props = reactive({ open: true, total, date })
  await open(DailyTotalDialog, props)
  await field('Калории, ккал').fill('1800')
  // The day is read again and midnight passes while the dialog is open. The request must keep the
  // first date and the other values of the first total.
  Object.assign(props, { total: null, date: '2027-03-10' })
  await button('Сохранить').click()
  await vi.waitFor(() =>
    expect(writes).toEqual([[`PUT my/food-diary/day/${date}/total`, { ...total, calories: 1800 }]]),
  )
})

// The day's own target has no protein. With foods alone the plan's 120 g fill the gap; beside a
// typed total the gap stays visible.
test.each([
  ['comes from the plan beside the foods', null, 'из 120 г'],
  ['is missing beside the total', { calories: 1500, protein: 90, fat: 50, carbs: 150 }, 'без цели'],
])('a single target that a day lacks %s', async (_, dayTotal, text) => {
  const macros = { calories: 1500, protein: 90, fat: 50, carbs: 150 }
  const target = { calories: 2000, protein: null, fat: 70, carbs: 200 }
  const intakeSource = dayTotal ? 'total' : 'entries'
  await open(DiaryDayView, {
    day: toDiaryDay({ date, totals: macros, entries: [], target, dayTotal, intakeSource }),
    fallbackTargets: { ...macros, protein: 120 },
  })
  // The label's parent holds the whole row, so the target is looked for beside protein and not
  // elsewhere on the page. The 2000 kcal checked last come from the day's target, which wins over
  // the plan's 1500.
  const protein = page.getByText('Белки, г').element().parentElement
  expect(protein).toHaveTextContent(text)
  await expect.element(page.getByText('Цель 2 000 ккал')).toBeVisible()
})
