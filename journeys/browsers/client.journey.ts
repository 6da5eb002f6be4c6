/*
 * Plays a client's day in a window of a phone's size, once with full and once with sparse answers.
 * The steps share one tab and run in a fixed order, each going on from the page where the one
 * before ended. Some need what an earlier one left: the removal is asked for the banana that was
 * just eaten, and the report uploads a photo drawn right before it.
 */
import { writeFile } from 'node:fs/promises'

import { BENCH, CLIENT } from '../support/workout'
import { expect, signIn, test, testDay } from './browser'
import type { Driver } from './driver'
import type { Tab } from './tab'

test.use({ viewport: { width: 390, height: 844 } })

/**
 * A string must match the whole name, whereas a pattern sets its own limits. The place is looked
 * up only when it is pressed or awaited.
 */
const button = (tab: Tab, name: string | RegExp) => tab.getByRole('button', { name, exact: true })
const heading = (tab: Tab, name: string | RegExp) => tab.getByRole('heading', { name })
const follow = (tab: Tab, name: string) => tab.getByRole('link', { name, exact: true }).click()

async function train(tab: Tab): Promise<void> {
  await button(tab, 'Начать тренировку').click()
  // Narrows the search to one exercise's card, since a press needs exactly one visible match.
  const bench = tab.getByRole('article').having(heading(tab, BENCH))
  for (const set of [1, 2, 3]) await bench.getByLabel(`Подход ${set}, вес, кг`).fill('32,5')
  await bench.getByRole('button', { name: 'Выполнено' }).click()
  // A press ends once it has hit the button, not once the page has reacted. So the count is
  // awaited before the workout is finished.
  await tab.getByText('1/6').waitFor()
  await button(tab, 'Завершить').click()
  await heading(tab, 'Тренировка завершена!').waitFor()
  await button(tab, 'Вернуться к программе').click()
}

async function eat(tab: Tab): Promise<void> {
  await follow(tab, 'Питание')
  await button(tab, 'Добавить в завтрак').click()
  await tab.getByRole('searchbox').fill('Банан')
  await button(tab, /^Банан/).click()
  await button(tab, 'Добавить').click()
  await tab.getByText(/^Добавлено: Банан/).waitFor()
}

async function considerRemoval(tab: Tab, driver: Driver): Promise<void> {
  await button(tab, 'Удалить запись: Банан').click()
  await heading(tab, 'Удалить запись?').waitFor()
  // Unlike a press, this isn't repeated. It relies on the wait for the heading, since without a
  // dialog `querySelector` gives null and the expression throws.
  const height = await driver.evaluate(`document.querySelector('[role=alertdialog]').offsetHeight`)
  expect(height, 'the height of a question with two buttons').toBeLessThan(300)
  await button(tab, 'Отмена').click()
}

async function weighIn(tab: Tab): Promise<void> {
  await follow(tab, 'Прогресс')
  await tab.getByLabel('Записать вес, кг').fill('61,7')
  await button(tab, 'Записать').click()
  await tab.getByText('Вес записан').waitFor()
}

async function report(tab: Tab, photo: string): Promise<void> {
  await follow(tab, 'Главная')
  await button(tab, /^Чек-ин до/).click()
  await tab.getByLabel('Вес утром натощак').fill('61,7')
  const goOn = () => button(tab, 'Далее').click()
  await goOn()
  // Without a click elsewhere, WebKit counts two presses of "Далее" as a double click, which the page ignores.
  await tab.getByLabel(/^Грудь/).fill('92')
  await goOn()
  await button(tab, 'Загрузить фото: Спереди').click()
  await tab.chooseFile(photo)
  await tab.getByText('Фото загружено').waitFor()
  await goOn()
  for (const [question, answer] of [
    [/^Сон/, '8'],
    [/^Энергия/, '7'],
    [/^Как самочувствие/, 'Сплю по семь часов'],
  ] as const) {
    // `fill` clicks into the field first, which also keeps two presses of "Далее" apart.
    await tab.getByLabel(question).fill(answer)
    await goOn()
  }
  await button(tab, 'Отправить').click()
  await tab.getByText('Чек-ин отправлен!').waitFor()
}

testDay('a client trains, eats, weighs in and reports', async ({ tab, driver }, testInfo) => {
  await signIn(tab, CLIENT)
  await train(tab)
  await eat(tab)
  await considerRemoval(tab, driver)
  await weighIn(tab)
  const photo = testInfo.outputPath('photo.jpg')
  // The driver takes a path rather than content, so the drawn photo goes to the test's own output
  // folder first.
  await writeFile(photo, await tab.drawPhoto())
  await report(tab, photo)
  await follow(tab, 'Главная')
  await button(tab, /^Выйти/).click()
  await button(tab, 'Войти').waitFor()
})
