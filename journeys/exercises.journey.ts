/*
 * Checks the trainer's exercise page in a browser: searching, filtering, creating, copying,
 * deleting and adding base exercises. Before each test the trainer is signed in and the first page
 * of 12 own exercises has loaded. Small helpers find cards and reveal their actions, so the same
 * steps work with a mouse and on phones. Requests to `/_control` make the service slow or let it
 * fail at a chosen path, and also return what it has received. Some tests prepare their data
 * through a `Session` instead of the page and then reload or search to see it.
 */
import type { Locator, Page } from '@playwright/test'

import type { Exercise, ExercisePage, SystemExercise } from '@/domain/exercise'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const VIDEO = 'service/files/videos/squat.mp4'

/**
 * `exact` applies to names given as text; Playwright ignores it for a regular expression, so a
 * pattern has to carry its own anchors.
 */
const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })
/**
 * Exact matching of the heading keeps "Болгарские приседания" apart from "Болгарские приседания
 * (копия)", which a search for the former may list as well.
 */
const card = (page: Page, name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name, exact: true }) })
const ownCards = (page: Page) =>
  page.getByRole('region', { name: 'Мои упражнения' }).getByRole('article')
const search = (page: Page, text: string) => page.getByRole('searchbox').fill(text)

/** Makes an exercise's actions visible: by hovering or, on phones, by unfolding the row. */
async function reach(exercise: Locator): Promise<void> {
  await exercise.hover()
  const fold = exercise.getByRole('button', { expanded: false })
  // `isVisible` answers at once without waiting. That suits a button that is absent on wide
  // screens, and a row that is already unfolded has no button with `expanded: false`, so it is not
  // folded again.
  if (await fold.isVisible()) await fold.click()
}

async function press(exercise: Locator, name: string | RegExp): Promise<void> {
  await reach(exercise)
  await button(exercise, name).click()
}

async function requestsTo(page: Page, path: string): Promise<{ method: string; body: unknown }[]> {
  const answer = await page.request.get('/_control/requests', { params: { path } })
  return answer.json()
}

test.beforeEach(async ({ page }) => {
  await signIn(page, TRAINER)
  await page.goto('/exercises')
  // Waiting for a full page of 12 cards keeps a test from counting or pressing anything while the
  // list is still loading.
  await expect(ownCards(page)).toHaveCount(12)
})

test('hundreds of exercises are searched and filtered together', async ({ page }) => {
  const base = button(page, /^Базовая библиотека/)
  await button(page, 'Следующая страница упражнений').click()
  // With 12 exercises a page, the second page begins at 13 and ends at 24.
  await expect(page.getByText(/^Показано 13–24 из/)).toBeVisible()

  await button(page, 'Ноги').click()
  await button(page, 'Инвентарь').click()
  await button(page, 'Штанга').click()
  await button(page, 'Тип').click()
  await button(page, 'Сила').click()
  await expect(card(page, 'Приседания с паузой')).toBeVisible()
  await expect(card(page, 'Бег на улице')).toBeHidden()
  // The first result has to start in the upper half of the screen even with the filters open.
  // Without a card `results` is null, and the comparison with undefined fails the test.
  const results = await ownCards(page).first().boundingBox()
  expect(results?.y).toBeLessThan((page.viewportSize()?.height ?? 0) / 2)
  // The label of the base library contains its number of matches. It is kept here to show further
  // down that the number changes once the filters are gone.
  const filtered = await base.textContent()

  await search(page, 'приседания с паузой')
  // The search narrows the filtered list further instead of replacing the filters: one own
  // exercise is left, and the base library has none.
  await expect(ownCards(page)).toHaveCount(1)
  await expect(base).toContainText('(0)')
  await button(page, 'Сбросить фильтр инвентаря').click()
  await button(page, 'Сбросить все').click()
  await expect(button(page, 'Сбросить все')).toBeHidden()
  // Resetting the filters must leave the search text alone, so the test has to empty the box
  // itself before it looks at the full list again.
  await expect(page.getByRole('searchbox')).toHaveValue('приседания с паузой')

  await search(page, '')
  await expect(page.getByText(/^Показано 1–12 из/)).toBeVisible()
  await expect(base).not.toHaveText(filtered ?? '')
  await base.click()
  await expect(button(page, 'Следующая страница базовой библиотеки')).toBeHidden()
})

test('an exercise is created with a video and keeps it when it is changed', async ({ page }) => {
  await button(page, 'Добавить').click()
  const form = page.getByRole('dialog', { name: 'Новое упражнение' })
  await form.getByLabel('Название').fill(' Присед с ковриком ')
  await button(form, 'Квадрицепс').click()
  await button(form, 'Загрузить').click()

  // Storage answers a second late, which leaves time to see the progress bar and the disabled
  // button before the upload is complete.
  const upload = { method: 'POST', path: '/_storage/*', delayMs: 1000 }
  await page.request.post('/_control/faults', { data: upload })
  // The wait begins before the click, because a file chooser that opens before anyone listens
  // would be missed. The promise is awaited after the click.
  const chooser = page.waitForEvent('filechooser')
  await button(form, 'Выберите файл').click()
  await (await chooser).setFiles(VIDEO)
  await expect(form.getByRole('progressbar', { name: 'Загрузка squat.mp4' })).toBeVisible()
  await expect(button(form, 'Создать')).toBeDisabled()
  await expect(form.getByText('Загружено')).toBeVisible()
  await button(form, 'Создать').click()
  await expect(form).toBeHidden()

  await search(page, 'ковриком')
  const created = card(page, 'Присед с ковриком')
  await press(created, 'Открыть видео упражнения')
  const player = page.getByRole('dialog', { name: 'Присед с ковриком' }).locator('video')
  // A time other than 0 means that the film really plays; a visible player alone would not show
  // that the stored file can be read.
  await expect
    .poll(() => player.evaluate((video: HTMLVideoElement) => video.currentTime))
    .not.toBe(0)
  await page.keyboard.press('Escape')

  // Editing other fields keeps the video.
  await press(created, 'Редактировать упражнение')
  const editing = page.getByRole('dialog', { name: 'Редактировать упражнение' })
  await expect(editing.getByText('Загрузите новое видео для замены')).toBeVisible()
  await editing.getByLabel('Описание').fill('Пятки на полу')
  await button(editing, 'Сохранить').click()
  await expect(created).toContainText('Пятки на полу')
  await reach(created)
  await expect(button(created, 'Открыть видео упражнения')).toBeVisible()
})

test('an exercise is copied, gets a link to its video, and is deleted', async ({ page }) => {
  await search(page, 'Болгарские приседания')
  await expect(ownCards(page)).toHaveCount(1)
  await press(ownCards(page), 'Дублировать упражнение')
  const form = page.getByRole('dialog', { name: 'Новое упражнение' })
  await expect(form.getByLabel('Название')).toHaveValue('Болгарские приседания (копия)')
  const link = form.getByLabel('Ссылка на видео')
  // This text is no link, so the form has to stay open, move the focus to the field and bring the
  // explanation into view.
  await link.fill('спросить у Ани')
  await button(form, 'Создать').click()
  await expect(link).toBeFocused()
  await expect(form.getByText(/^Это не ссылка/)).toBeInViewport({ ratio: 0.9 })
  await link.fill('rutube.ru/video/1')
  await button(form, 'Создать').click()
  const copy = card(page, 'Болгарские приседания (копия)')
  await reach(copy)
  const video = copy.getByRole('link', { name: 'Открыть видео упражнения в новой вкладке' })
  await expect(video).toHaveAttribute('href', 'https://rutube.ru/video/1')

  // The link stays until a film was uploaded in its place, or it was emptied.
  const editing = page.getByRole('dialog', { name: 'Редактировать упражнение' })
  const storedLink = editing.getByLabel('Ссылка на видео')
  await press(copy, 'Редактировать упражнение')
  await storedLink.fill('')
  await button(editing, 'Загрузить').click()
  // Storage refuses the upload. The emptied link field must then not count as a wish to remove the
  // link, since the film that was to replace it never arrived.
  const refusal = { method: 'POST', path: '/_storage/*', status: 403 }
  await page.request.post('/_control/faults', { data: refusal })
  const chooser = page.waitForEvent('filechooser')
  await button(editing, 'Выберите файл').click()
  await (await chooser).setFiles(VIDEO)
  await expect(editing.getByText('squat.mp4')).toBeVisible()
  await button(editing, 'Сохранить').click()
  await expect(editing).toBeHidden()
  // Reloading drops what the page remembers, so the link found below comes from the service.
  await page.reload()
  await search(page, 'Болгарские приседания')
  await reach(copy)
  await expect(video).toHaveAttribute('href', 'https://rutube.ru/video/1')
  await press(copy, 'Редактировать упражнение')
  // This time no upload was attempted, so the empty field does mean removal and the link
  // disappears from the card.
  await storedLink.fill('')
  await button(editing, 'Сохранить').click()
  await expect(video).toBeHidden()

  await press(copy, 'Удалить упражнение')
  await button(page.getByRole('alertdialog'), 'Удалить').click()
  await expect(copy).toBeHidden()
  // The focused button went away with its card. Focus has to land on a button in the list, or a
  // keyboard user would start again at the top of the page.
  await expect(ownCards(page).getByRole('button').first()).toBeFocused()
})

test('before deleting, the trainer reads where the exercise is used', async ({ page }) => {
  await search(page, 'Болгарские приседания')
  await expect(ownCards(page)).toHaveCount(1)
  await press(card(page, 'Болгарские приседания').first(), 'Удалить упражнение')
  const question = page.getByRole('alertdialog', { name: 'Удалить упражнение?' })
  await expect(question).toContainText('Упражнение «Болгарские приседания» будет удалено навсегда.')
  // The numbers depend on the stored data, and Russian endings change with them, so `\d+` and
  // `\S+` stand in for both.
  await expect(question).toContainText(/Используется в \d+ шаблон\S+ — записи будут удалены\./)
  await expect(question).toContainText(
    /в \d+ активн\S+ программ\S+ — программы останутся без измен/,
  )
  await button(question, 'Отмена').click()
  await expect(ownCards(page)).toHaveCount(1)
})

/** Deletes the trainer's copies of the base exercises that are listed first. */
async function deleteCopies(trainer: Session): Promise<void> {
  const { items: first } = await readBody<ExercisePage<SystemExercise>>(
    trainer.get('system-exercises?pageSize=12'),
  )
  const searches = first.map(({ name }) =>
    readBody<ExercisePage<Exercise>>(trainer.get(`exercises?searchTerm=${encodeURI(name)}`)),
  )
  const copies = (await Promise.all(searches)).flatMap(({ items }) =>
    items.filter(({ systemExerciseId }) => first.some(({ id }) => id === systemExerciseId)),
  )
  for (const { id } of copies) await trainer.delete(`exercises/${id}`)
}

test('base exercises are added one by one and in bulk, and a failure is told apart', async ({
  page,
  request,
}) => {
  await deleteCopies(await Session.start(request, TRAINER))
  await page.reload()
  const offered = page.locator('#system-exercises-content').getByRole('article')
  // Takes the digits at the end of the range text: "Показано 1–12 из 40" gives 40. If the text
  // does not end in a number the result is NaN, and the totals expected below cannot be found.
  const before = Number((await page.getByText(/^Показано/).textContent())?.match(/\d+$/)?.[0])
  const nameOf = async (exercise: Locator) =>
    (await exercise.getByRole('heading').textContent())?.trim() ?? ''

  const first = offered.first()
  const name = await nameOf(first)
  await press(first, `Добавить упражнение «${name}» в свою библиотеку`)
  await expect(page.getByText(`${name} добавлено в вашу библиотеку`)).toBeVisible()
  await expect(page.getByText(`из ${before + 1}`)).toBeVisible()

  // Positions 3 to 5 leave out the exercise at the top that has just been added.
  for (const index of [3, 4, 5]) {
    await button(offered.nth(index), /^Выбрать упражнение/).click()
  }
  const path = '/api/v1.0/system-exercises/*/clone'
  // With `times: 1` one of the three clone requests fails and the other two go through, hence "2
  // added" and "1 failed" below.
  await page.request.post('/_control/faults', { data: { path, status: 500, times: 1 } })
  const selection = page.getByRole('region', { name: 'Выбранные упражнения' })
  await expect(selection).toContainText('3 упражнения выбрано')
  await page.keyboard.press('Tab')
  await expect(selection.getByRole('button').first()).toBeFocused()
  await button(selection, 'Добавить выбранные (3)').click()
  await expect(page.getByText('2 упражнения добавлены')).toBeVisible()
  await expect(page.getByText('Не удалось добавить 1 упражнение')).toBeVisible()
  await expect(selection).toBeHidden()
  // One exercise was added singly and two in bulk: a total of 40 at the start would now be 43.
  await expect(page.getByText(`из ${before + 3}`)).toBeVisible()
  // One single request and three in bulk make four. A fifth would mean that the failed one had
  // been repeated.
  expect(await requestsTo(page, path)).toHaveLength(4)
})

test('when the last page goes with its only exercise, the page before it is shown', async ({
  page,
  playwright,
  service,
}) => {
  const context = await playwright.request.newContext({ baseURL: service.origin })
  const trainer = await Session.start(context, TRAINER)
  // Thirteen exercises fill one page of 12 and put one on the second. The leading zero makes the
  // numbers the same length, so that sorting by name gives 01, 02 and so on up to 13.
  for (let number = 1; number <= 13; number++) {
    const name = `Разминка №${String(number).padStart(2, '0')}`
    const nothing = { videoUrl: null, videoKey: null, description: null, equipmentTypeId: null }
    await trainer.post('exercises', { ...nothing, name, muscleGroupIds: [], exerciseTypeId: 3 })
  }
  await context.dispose()

  await search(page, 'Разминка №')
  await expect(page.getByText('Показано 1–12 из 13', { exact: true })).toBeVisible()
  await button(page, 'Следующая страница упражнений').click()
  await press(card(page, 'Разминка №13'), 'Удалить упражнение')
  await button(page.getByRole('alertdialog'), 'Удалить').click()
  // Twelve cards including №01 show that the list went back to the first page instead of staying
  // on a second page that is now empty.
  await expect(ownCards(page)).toHaveCount(12)
  await expect(card(page, 'Разминка №01')).toBeVisible()
})
