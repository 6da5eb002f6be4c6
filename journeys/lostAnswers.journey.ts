/*
 * Checks what the page tells the user when the answer to a write is lost. Each row of WRITES says
 * who signs in, how to get to the last press, which request that press sends and what shows
 * success, and the loop at the end makes one test of each row. A test presses twice: first the
 * write and the reads after it are dropped, and the page must admit that the answer was lost; then
 * only the answer to the write is lost, and the page must report success. The steps before the
 * press therefore run twice, the second time on whatever the first round left.
 */
import type { APIRequestContext, Locator, Page } from '@playwright/test'

import type { WorkoutResult } from '@/domain/workout'

import { findClient, readBody, statusOf } from './support/answers'
import { expect } from './support/journey'
import { CLIENT, recordToday } from './support/recordToday'
import { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn as openAs } from './support/signIn'
import { uploadFile } from './support/uploadFile'

test.skip(({ isMobile }) => isMobile, 'the requests are the same on phones')

/**
 * A string has to match the whole name, so that “Удалить” does not also find “Удалить видео:
 * общее”. With a regular expression, exact has no effect.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true })

type SignIn = (name: string) => Promise<Session>

/**
 * One row of the table. arrange runs once, but open runs again after the reload, so it has to
 * reach the same last press from the state that the first round left behind.
 */
interface Write {
  who: 'trainer' | 'client'
  /** Prepares the data. */
  arrange?: (request: APIRequestContext) => Promise<unknown>
  /** Opens the screen and does all but the last press. */
  open: (page: Page, signIn: SignIn) => Promise<unknown>
  /**
   * Set when the last press is on a switch; otherwise the loop looks for a button.
   */
  role?: 'switch'
  /**
   * The accessible name of the control that sends the write, matched exactly.
   */
  press: string
  /**
   * Spread into the fault as it is, so it has to match the request of the last press and, with its
   * stars, whatever ids the path contains.
   */
  request: { method: string; path: string }
  /** What tells that it was done. */
  done: string | RegExp | ((page: Page) => Locator)
  /** What the form reads before it sends anything. */
  reads?: string
}

/**
 * The id is looked up in a session of its own, apart from the page, so the page can go straight to
 * the tab without searching the list.
 */
async function openClient(page: Page, signIn: SignIn, name: string, tab: string): Promise<void> {
  const id = await findClient(await signIn('trainer'), { searchTerm: name })
  await page.goto(`/clients/${id}/${tab}`)
}

async function openWorkout(page: Page): Promise<void> {
  await page.goto('/c')
  // Both names are accepted because the first round may start the workout, and the second then
  // finds one to continue.
  await page.getByRole('button', { name: /^(Начать|Продолжить) тренировку/ }).click()
}

async function openExercise(page: Page, action: string): Promise<void> {
  await page.goto('/exercises')
  await page.getByRole('searchbox').fill('Болгарские приседания')
  const card = page.getByRole('article').filter({ has: button(page, action) })
  // Waits until the search has narrowed the list to one card. With several matches, hover and
  // click would fail, because a locator used for an action must match one element.
  await expect(card).toHaveCount(1)
  await card.hover()
  await button(page, action).click()
}

async function openPose(page: Page, action: string): Promise<void> {
  await page.goto('/settings?section=poses')
  // “Удалить” becomes “Удалить позу «Ноги»”. The second round still finds the pose under this
  // name, because the rename or deletion of the first round was dropped on its way.
  await button(page, `${action} позу «Ноги»`).click()
}

async function openDemoClient(page: Page, action: string): Promise<void> {
  await page.goto('/settings?section=demo-client')
  // This press only asks for confirmation. “Пересоздать демо” leads to “Пересоздать”, and the
  // exact match keeps the two apart.
  await button(page, action).click()
}

/** Adds a film to the result of today. */
async function addFilm(request: APIRequestContext): Promise<void> {
  const { program, day } = await recordToday(request)
  const client = await Session.start(request, CLIENT)
  const ids = new URLSearchParams({ programId: program.id, trainingDayId: day.id })
  const results = await readBody<WorkoutResult[]>(
    client.get(`my/workout-results/day-results?${ids}`),
  )
  // The result is recognised by its note. If there is none, the empty object leaves id undefined
  // instead of throwing here, and the status check at the end has to judge the request.
  const { id } = results.find(({ note }) => note === 'Пошло легко') ?? {}
  // The file goes first, since the attachment refers to it by the key that the upload returns.
  const storageKey = await uploadFile(client, 'workout-video')
  const film = { storageKey, contentType: 'video/mp4', fileSize: 9 }
  expect(await statusOf(client.post(`my/workout-results/${id}/attachments`, film))).toBe(204)
}

/**
 * The key of each row ends the title of its test, as in “the answer is lost when a pose is
 * deleted”.
 */
const WRITES: Readonly<Record<string, Write>> = {
  'a deload is switched on': {
    who: 'client',
    async open(page) {
      await openWorkout(page)
      await button(page, 'Разгрузочная').click()
    },
    press: 'Общее утомление',
    request: { method: 'POST', path: '*/deload' },
    done: /^Разгрузочная тренировка включена/,
  },
  'a deload is switched off': {
    who: 'client',
    async open(page) {
      await openWorkout(page)
      const start = button(page, 'Разгрузочная')
      // isVisible answers at once without waiting, so one of the two buttons has to be there
      // before it is asked.
      await expect(start.or(button(page, 'Отменить'))).toBeVisible()
      // In the second round the deload is still on, since the request to end it was dropped.
      // “Отменить” is then there already, and there is nothing to start.
      if (!(await start.isVisible())) return
      await start.click()
      await button(page, 'Общее утомление').click()
    },
    press: 'Отменить',
    request: { method: 'POST', path: '*/deload/complete' },
    done: 'Разгрузочная тренировка отменена',
  },
  'a film is removed from a result': {
    who: 'client',
    arrange: addFilm,
    async open(page) {
      await openWorkout(page)
      await button(page, 'Удалить видео: общее').click()
    },
    press: 'Удалить',
    request: { method: 'DELETE', path: '*/attachments/*' },
    done: 'Видео удалено',
  },
  'feedback is given on a result': {
    who: 'trainer',
    arrange: recordToday,
    async open(page, signIn) {
      await openClient(page, signIn, 'Ковалёва', 'program')
      await button(page, 'Результаты тренировочного дня').click()
      await page.getByRole('dialog').getByLabel('Фидбек').fill('Лопатки сведены')
    },
    press: 'Отправить фидбек',
    request: { method: 'PUT', path: '*/feedback' },
    done: 'Фидбек отправлен',
  },
  'a client is reminded of a check-in': {
    who: 'trainer',
    open: (page, signIn) => openClient(page, signIn, 'Ковалёва', 'checkins'),
    press: 'Напомнить',
    request: { method: 'POST', path: '*/remind' },
    done: 'Напоминание отправлено',
  },
  'a client switches a kind of notification off': {
    who: 'client',
    async open(page) {
      await page.goto('/c/notifications')
      await button(page, /^Настройки уведомлений/).click()
    },
    role: 'switch',
    press: 'Внешние уведомления: Чек-ин ожидает',
    request: { method: 'PUT', path: '*/preferences/*' },
    // No message is awaited here: the switch itself shows success by being off. While it is on,
    // this locator matches nothing, which also counts as hidden in the first round.
    done: (page) => page.getByRole('switch', { name: /Чек-ин ожидает$/, checked: false }),
  },
  'an exercise is changed': {
    who: 'trainer',
    async open(page) {
      await openExercise(page, 'Редактировать упражнение')
      // The spaces at both ends belong to the case: the change has to be recognised as done even
      // when the text was typed untidily.
      await page.getByRole('dialog').getByLabel('Описание').fill(' Пятка на полу ')
    },
    press: 'Сохранить',
    request: { method: 'PUT', path: '*/exercises/*' },
    reads: '*/exercises',
    done: 'Упражнение обновлено',
  },
  'an exercise is deleted': {
    who: 'trainer',
    open: (page) => openExercise(page, 'Удалить упражнение'),
    press: 'Удалить',
    request: { method: 'DELETE', path: '*/exercises/*' },
    done: 'Упражнение удалено',
  },
  'a note on a client is written': {
    who: 'trainer',
    async open(page) {
      await page.goto('/clients')
      await page.getByRole('searchbox').fill('Никитина')
      // Waits for the search to leave a single client, as the click below needs exactly one match.
      await expect(page.getByTitle('Добавить заметку')).toHaveCount(1)
      await page.getByTitle('Добавить заметку').click()
      await page.getByRole('dialog').getByRole('textbox').fill(' Любит плавать ')
    },
    press: 'Сохранить',
    request: { method: 'PUT', path: '*/trainer-note' },
    done: 'Заметка сохранена',
  },
  'an invitation is sent again': {
    who: 'trainer',
    open: (page, signIn) => openClient(page, signIn, 'Жанна', 'overview'),
    press: 'Отправить повторно',
    request: { method: 'POST', path: '*/resend' },
    done: 'Приглашение отправлено повторно',
  },
  'a link for new clients is switched off': {
    who: 'trainer',
    async open(page) {
      await page.goto('/onboarding-links')
      await button(page, /^Деактивировать/)
        .first()
        .click()
    },
    press: 'Подтвердить',
    request: { method: 'DELETE', path: '*/onboarding-links/*' },
    done: 'Ссылка деактивирована',
  },
  'a pose is renamed': {
    who: 'trainer',
    async open(page) {
      await openPose(page, 'Переименовать')
      await page.getByLabel('Название позы').fill('Ноги сбоку')
    },
    press: 'Сохранить',
    request: { method: 'PUT', path: '*/pose-templates/*' },
    done: 'Поза обновлена',
  },
  'a pose is deleted': {
    who: 'trainer',
    open: (page) => openPose(page, 'Удалить'),
    press: 'Удалить',
    request: { method: 'DELETE', path: '*/pose-templates/*' },
    done: 'Поза удалена',
  },
  'the type of a day follows the workouts again': {
    who: 'trainer',
    async open(page, signIn) {
      await openClient(page, signIn, 'Ковалёва', 'nutrition')
      await button(page, 'Тренировка').click()
      // The day has to be set by hand before the faults are set, for only then is there a choice
      // to take back.
      await expect(page.getByText('выбрано вручную')).toBeVisible()
    },
    press: 'Определять автоматически',
    request: { method: 'DELETE', path: '*/type' },
    done: /^(по расписанию|по тренировке)/,
  },
  'a diary is kept in another way': {
    who: 'trainer',
    async open(page, signIn) {
      await openClient(page, signIn, 'Ковалёва', 'nutrition')
      await button(page, 'Дневник: по продуктам').click()
      // The button above names the present way, by products, and the last radio button picks
      // another. The first round changes nothing, so the second finds the same name again.
      await page.getByRole('radio').last().check()
    },
    press: 'Сохранить',
    request: { method: 'PUT', path: '*/log-mode' },
    done: 'Режим дневника обновлён',
  },
  'the demo client is made anew': {
    who: 'trainer',
    open: (page) => openDemoClient(page, 'Пересоздать демо'),
    press: 'Пересоздать',
    request: { method: 'POST', path: '*/demo/recreate' },
    done: 'Демо-клиент создан',
  },
  'the demo client is deleted': {
    who: 'trainer',
    open: (page) => openDemoClient(page, 'Удалить демо-клиента'),
    press: 'Удалить',
    request: { method: 'DELETE', path: '/api/v1.0/clients/*' },
    done: 'Демо-клиент удалён',
  },
}

for (const [name, write] of Object.entries(WRITES)) {
  test(`the answer is lost when ${name}`, async ({ page, request, signIn }) => {
    const { who, arrange, open, role = 'button', press, done, reads } = write
    const cause = (fault: object) => request.post('/_control/faults', { data: fault })
    // Locators look for their element only when they are used, so these can be made before the
    // page is open and still serve after the reload.
    const last = page.getByRole(role, { name: press, exact: true })
    const success = typeof done === 'function' ? done(page) : page.getByText(done)
    await arrange?.(request)
    await openAs(page, `${who}@palvano.test`)
    await open(page, signIn)
    await expect(last).toBeEnabled()

    await cause({ ...write.request, drop: 'before' })
    // The form needs this read before it sends the write. It gets an entry without a drop, set
    // ahead of the one that drops the reads, because the write would otherwise not be reached.
    if (reads) await cause({ method: 'GET', path: reads, times: 1 })
    // With the reads lost too, the page can't find out from the server whether the write was done,
    // so it may claim neither success nor failure.
    await cause({ method: 'GET', path: '/api/*', drop: 'before' })
    await last.click()
    await expect(page.getByText(/^Ответ сервера потерялся/)).toBeVisible()
    await expect(success).toBeHidden()

    await request.delete('/_control/faults')
    // Clears the message of the first round, so that what is seen below comes from the second
    // press.
    await page.reload()
    await open(page, signIn)
    // Now the write arrives and just its answer is lost, once. Reads work again, so the page can
    // find out that the change was made and has to say so.
    await cause({ ...write.request, drop: 'after', times: 1 })
    await last.click()
    await expect(success).toBeVisible()
    // The ^ belongs to the first alternative alone, so “потерялся” is found anywhere in a text.
    await expect(page.getByText(/^Не удалось|потерялся/)).toBeHidden()
  })
}
