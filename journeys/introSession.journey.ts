/*
 * Records a new client's first workout in the browser and checks what the service holds in the
 * end, through outages, slow answers, a second device and refused values. The helpers type as a
 * trainer would, by keyboard and without waiting for saves. A separate `Session` reads the draft
 * straight from the service, so page and stored data are judged independently. Because saving runs
 * in the background, most checks on the stored draft poll until the expected state arrives.
 */
import { type APIRequestContext, type Locator, type Page } from '@playwright/test'

import type { ClientDraft, ClientDraftListItem } from '@/domain/client'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const DRAFTS = '/api/v1.0/client-drafts'

/**
 * Without `exact`, a name matches any button that contains it: "Упражнение" would also find
 * "Удалить упражнение «…»".
 */
const button = (place: Page | Locator, name: string) =>
  place.getByRole('button', { name, exact: true })
const card = (page: Page, name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name }) })
const control = (request: APIRequestContext, name: string, data: object) =>
  request.post(`/_control/${name}`, { data })

/** Types without pauses into the focused field, with Tab in between. */
async function type(page: Page, ...texts: string[]): Promise<void> {
  // The first text goes into the field that already has the focus, and each further one into the
  // next field. Callers must focus a field first and list the texts in tab order.
  for (const [index, text] of texts.entries()) {
    if (index > 0) await page.keyboard.press('Tab')
    await page.keyboard.type(text, { delay: 10 })
  }
}

/**
 * Works during an outage too: the first test calls it with the service down. The heading with the
 * name shows that the draft is open.
 */
async function start(page: Page, firstName: string): Promise<void> {
  await button(page, 'Вводная тренировка').click()
  await expect(page.getByLabel('Имя')).toBeFocused()
  await type(page, firstName)
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { level: 1, name: firstName })).toBeVisible()
}

async function add(page: Page, kind: string, name: string): Promise<void> {
  await button(page, 'Упражнение').click()
  await button(page, kind).click()
  await page.getByRole('searchbox').fill(name)
  // The double click is deliberate: two clicks on the same entry must still add a single card, as
  // the count below checks.
  await button(page, name).dblclick()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(card(page, name)).toHaveCount(1)
}

/**
 * Numbers start at 1. A new exercise already has its first set, so the button is pressed only for
 * later ones. For strength exercises the texts are weight, then repetitions.
 */
async function fillSet(exercise: Locator, number: number, ...texts: string[]): Promise<void> {
  if (number > 1) await button(exercise, 'Подход').click()
  await exercise.getByLabel(`Подход ${number}, вес, кг`).click()
  await type(exercise.page(), ...texts)
}

async function findDraft(trainer: Session, name: string): Promise<ClientDraft | undefined> {
  const path = `client-drafts?searchTerm=${encodeURIComponent(name)}`
  const { items } = await readBody<{ items: ClientDraftListItem[] }>(trainer.get(path))
  // Fails as soon as the service holds two drafts for one name, which would mean that a creation
  // was sent twice.
  expect(items.length).toBeLessThan(2)
  // Gives undefined while the service has no such draft, so callers can poll from before its
  // arrival. The sets are read with a second request by id.
  return items[0] && readBody(trainer.get(`client-drafts/${items[0].id}`))
}

/** The write requests for drafts, in order. */
async function listWrites(request: APIRequestContext): Promise<string[]> {
  const answer = await request.get(`/_control/requests?path=${DRAFTS}*`)
  const requests: { method: string; path: string }[] = await answer.json()
  return requests
    .filter(({ method }) => method !== 'GET')
    .map(
      ({ method, path }) =>
        `${method} ${path.slice(DRAFTS.length).replaceAll(/[\da-f-]{36}/g, '*')}`,
    )
}

const describeSets = ({ introProtocol }: ClientDraft) =>
  introProtocol.entries.map(({ exercise, sets, note }) => ({
    name: exercise.exerciseName,
    sets,
    note,
  }))

test.beforeEach(async ({ page }) => {
  await signIn(page, TRAINER)
  await page.goto('/workout-launch')
  await page.waitForLoadState('networkidle') // the exercise library is stored for use offline
})

test('a first workout is recorded without a connection, and arrives whole', async ({
  page,
  context,
  request,
}) => {
  // The session must start before the outage, since that takes down the identity service as well.
  const trainer = await Session.start(request, TRAINER)
  await control(request, 'outage', { api: true, identity: true })
  await start(page, 'Олег')
  await page.getByLabel('Возраст').click()
  await type(page, '34', '178', '82,5')
  await page.getByLabel('Противопоказания').click()
  // The first text tests the splitting of the list: a comma followed by a space separates entries,
  // the comma inside "4,5" does not. Together with the line break this gives three entries. The
  // second text lands in the trainer's comment.
  await type(page, 'Колено, грыжа 4,5 мм\nДавление', 'Боится штанги')
  await add(page, 'Силовое', 'Жим в Хаммере под углом')
  const press = card(page, 'Жим в Хаммере под углом')
  await fillSet(press, 1, '40', '12')
  await fillSet(press, 2, '42,5', '10')
  // The second slider belongs to set 2. Set 1 is left unrated and must arrive with a difficulty of
  // null, not with a default.
  await press.getByRole('slider').nth(1).press('4')
  await button(press, 'Заметка').click()
  await type(page, 'Локти ниже')
  await expect(page.getByLabel('Противопоказания')).toHaveValue('Колено\nгрыжа 4,5 мм\nДавление')

  // The service is still down, so everything shown after the reload has to come from the device.
  await page.reload()
  await expect(press.getByLabel('Заметка')).toHaveValue('Локти ниже')
  await add(page, 'Кардио', 'Бег на дорожке')
  const run = card(page, 'Бег на дорожке')
  await run.getByLabel('Минуты').click()
  // Minutes, seconds and metres: 12 × 60 + 30 gives the 750 seconds expected below.
  await type(page, '12', '30', '2000')
  await add(page, 'Силовое', 'Болгарские приседания')
  // An exercise without entries goes without a question. The plank further down has a value, so
  // its deletion asks first, and cancelling keeps it.
  await button(page, 'Удалить упражнение «Болгарские приседания»').click()
  await expect(card(page, 'Болгарские приседания')).toBeHidden()

  const other = await context.newPage()
  // The new tab shares the device's storage but not the closed page's memory, so the draft must be
  // found again from what was stored.
  await page.close()
  await other.goto('/clients')
  await other.getByRole('tab', { name: 'Вводные' }).click()
  await other.getByRole('link', { name: 'Олег' }).click()
  await add(other, 'Мобильность', 'Боковая планка')
  await card(other, 'Боковая планка').getByLabel('Удержание, секунд').click()
  await type(other, '45')
  await button(other, 'Удалить упражнение «Боковая планка»').click()
  await button(other.getByRole('alertdialog', { name: 'Удалить упражнение?' }), 'Отмена').click()
  await button(other, 'Завершить').click()
  await expect(other.getByText('Только просмотр')).toBeVisible()
  await expect(other.getByText('42.5 кг · 10 повт. · тяжесть 4/5')).toBeVisible()

  await control(request, 'outage', { api: false, identity: false })
  // Nothing is clicked once the service is back: the page has to send its backlog by itself. Until
  // the draft exists the status is undefined, which lets the poll go on.
  await expect
    .poll(async () => (await findDraft(trainer, 'Олег'))?.statusId, { timeout: 45_000 })
    .toBe(2)
  const draft = await findDraft(trainer, 'Олег')
  expect(draft).toMatchObject({
    age: 34,
    height: 178,
    startWeight: 82.5,
    contraindications: ['Колено', 'грыжа 4,5 мм', 'Давление'],
    trainerNote: 'Боится штанги',
  })
  expect(draft && describeSets(draft)).toMatchObject([
    {
      name: 'Жим в Хаммере под углом',
      sets: [
        { weight: 40, reps: 12, difficulty: null },
        { weight: 42.5, reps: 10, difficulty: 4 },
      ],
      note: 'Локти ниже',
    },
    { name: 'Бег на дорожке', sets: [{ durationSeconds: 750, distanceMeters: 2000 }] },
    { name: 'Боковая планка', sets: [{ holdSeconds: 45, reps: null }] },
  ])
  const writes = await listWrites(request)
  // The order matters: the draft has to exist before anything is added to it, and completion comes
  // last so that no later write meets a finished draft.
  expect(writes[0]).toBe('POST ')
  expect(writes.at(-1)).toBe('POST /*/intro/complete')
  // Four exercises were added but three are sent. The one deleted during the outage leaves no
  // trace at the service.
  expect(writes.filter((write) => write === 'POST /*/intro/exercises')).toHaveLength(3)
})

test('slow answers take nothing from whoever types on', async ({ page, request }) => {
  const trainer = await Session.start(request, TRAINER)
  // With answers three seconds late, typing and adding go on while earlier saves are still open. A
  // late answer must not overwrite newer input.
  await control(request, 'faults', { path: '/api/*', delayMs: 3000 })
  await start(page, 'Анна')
  const note = 'Плавала, потом долго болела спина. Хочет тренироваться по утрам, дважды в неделю'
  await page.getByLabel('Комментарий').click()
  await type(page, note)
  await add(page, 'Силовое', 'Жим в Хаммере под углом')
  const press = card(page, 'Жим в Хаммере под углом')
  const weights = ['20', '22,5', '25', '27,5', '30', '32,5', '35']
  // Repetitions fall as the weight rises: set 1 is 20 × 12, set 2 is 22,5 × 11, and set 7 is 35 ×
  // 6.
  for (const [index, weight] of weights.entries()) {
    await fillSet(press, index + 1, weight, String(12 - index))
  }
  // Removes 22,5 × 11, after which the later sets move up by one. That is why 11 is absent from
  // the expected repetitions and the numbers run from 1 to 6 without a gap.
  await button(press, 'Удалить подход 2').click()
  await expect(press.getByLabel('Подход 2, вес, кг')).toHaveValue('25')
  await button(press, 'Заметка').click()
  await type(page, 'Тянет шею')
  await button(page, 'Завершить').click()
  await expect(page.getByText('Только просмотр')).toBeVisible()

  await expect
    .poll(async () => (await findDraft(trainer, 'Анна'))?.statusId, { timeout: 60_000 })
    .toBe(2)
  const draft = await findDraft(trainer, 'Анна')
  expect(draft?.trainerNote).toBe(note)
  expect(draft && describeSets(draft)).toMatchObject([
    {
      sets: [20, 25, 27.5, 30, 32.5, 35].map((weight, index) => ({
        setNumber: index + 1,
        weight,
        reps: [12, 10, 9, 8, 7, 6][index],
      })),
      note: 'Тянет шею',
    },
  ])
})

test('an exercise recorded on two devices keeps the sets of both, also without a connection', async ({
  page,
  request,
  browser,
}) => {
  const trainer = await Session.start(request, TRAINER)
  await start(page, 'Инна')
  await add(page, 'Силовое', 'Жим в Хаммере под углом')
  const laptop = card(page, 'Жим в Хаммере под углом')
  // A separate browser context shares neither storage nor sign-in with the first page, so it
  // behaves like a second device and needs its own sign-in.
  const other = await (await browser.newContext({ baseURL: new URL(page.url()).origin })).newPage()
  await signIn(other, TRAINER)
  await other.goto(page.url())
  const phone = card(other, 'Жим в Хаммере под углом')
  await phone.getByLabel('Подход 1, вес, кг').click()
  // The phone has loaded the exercise while its first set was still empty, and now misses what the
  // laptop enters.
  await other.context().setOffline(true)
  await fillSet(laptop, 1, '40', '12')
  await fillSet(laptop, 2, '45', '10')
  const listSets = async () => {
    const sets = (await findDraft(trainer, 'Инна'))?.introProtocol.entries[0]?.sets ?? []
    return sets.map(({ weight, reps }) => `${weight} × ${reps}`)
  }
  await expect.poll(listSets).toEqual(['40 × 12', '45 × 10'])

  // Both devices have now filled in their own "set 1". The phone's entry must be appended as the
  // third set and not replace the laptop's 40 × 12.
  await fillSet(phone, 1, '50', '8')
  await other.context().setOffline(false)
  await expect.poll(listSets).toEqual(['40 × 12', '45 × 10', '50 × 8'])
  // The focus leaves the set before the check that the phone shows its own entry as number 3,
  // behind the two from the laptop.
  await other.getByLabel('Комментарий').click()
  await expect(phone.getByLabel('Подход 3, вес, кг')).toHaveValue('50')
  // The phone deletes a set that the laptop entered. The laptop must drop it too without any
  // action there, hence the longer timeout, and 45 becomes its first set.
  await button(phone, 'Удалить подход 1').click()
  await expect.poll(listSets).toEqual(['45 × 10', '50 × 8'])
  await expect(laptop.getByLabel('Подход 1, вес, кг')).toHaveValue('45', { timeout: 30_000 })
  await expect(laptop.getByLabel('Подход 2, вес, кг')).toHaveValue('50')
  await other.context().close()
})

test('a slip is put right at its field, and what the service refuses after the workout', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, TRAINER)
  await start(page, 'Юрий')
  const height = page.getByLabel('Рост')
  await height.click()
  // Both values are unusable: a height in metres and a weight of 7200. They must survive the
  // reload as typed, so that the trainer can see and correct them.
  await type(page, '1,78', '7200')
  await page.reload()
  await button(page, 'Завершить').click()
  await expect(height).toBeFocused()
  await expect(height).toHaveAccessibleDescription('Введите рост от 80 до 250 см')
  await expect(height).toHaveValue('1,78')
  const weight = page.getByLabel('Вес', { exact: true })
  await expect(weight).toHaveValue('7200')
  await weight.fill('72')
  // A valid field is saved even while another is not: the weight arrives as 72 and the height
  // stays null.
  await expect
    .poll(() => findDraft(trainer, 'Юрий'))
    .toMatchObject({ height: null, startWeight: 72 })

  // Refuses just the next change. The height of 187 passes the page's own range of 80 to 250, so
  // the error can only come from the service, after the workout was finished.
  await control(request, 'faults', {
    method: 'PATCH',
    path: `${DRAFTS}/*`,
    status: 400,
    body: { detail: 'Рост указан неверно' },
    times: 1,
  })
  const refusal = page.getByRole('main').getByRole('alert')
  await height.fill('187')
  await button(page, 'Завершить').click()
  await button(page.getByRole('alertdialog'), 'Завершить').click()
  await expect(refusal).toContainText('Данные клиента: Рост указан неверно')
  expect((await findDraft(trainer, 'Юрий'))?.statusId).toBe(1)
  await height.fill('178')
  // Correcting the field is enough. The change and the pending completion go out again without
  // another press on "Завершить", and the focus stays where the trainer was typing.
  await expect(refusal).toBeHidden()
  await expect.poll(async () => (await findDraft(trainer, 'Юрий'))?.statusId).toBe(2)
  expect((await findDraft(trainer, 'Юрий'))?.height).toBe(178)
  await expect(height).toBeFocused()
})
