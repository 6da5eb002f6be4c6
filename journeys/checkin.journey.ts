/*
 * Drives the client's check-in form in a browser while the server is told, through `/_control`, to
 * delay, fail or drop requests. Sessions from the `signIn` fixture work beside the page: they find
 * the pending check-in, change it behind the page's back and read what was stored. `typeStep`
 * passes one step of the form, and `typeAnswers` chains the questions up to the final review. A
 * fault has to be set before the action it is meant to hit.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'

import { readBody } from './support/answers'
import { expect } from './support/journey'
import { choosePhonePhoto } from './support/phonePhoto'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn as signInAs } from './support/signIn'

const CLIENT = 'client@palvano.test'
/**
 * The star takes the place of the check-in's id. The pattern serves both to set a fault and to
 * look up the recorded requests.
 */
const SUBMIT = '/api/v1.0/my/check-ins/*/submit'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

async function findPending(client: Session): Promise<string> {
  const history = await readBody<Checkin[]>(client.get('my/check-ins'))
  // Doesn't throw when nothing is pending: the empty string then ends up in the addresses that
  // callers build.
  return history.find(({ status }) => status === 'pending')?.id ?? ''
}

const cause = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

/** Types at full speed: each step must focus its field at once, and ignore a second press of Enter. */
async function typeStep(page: Page, label: string | RegExp, text: string): Promise<void> {
  // Keys go to whatever has the focus, so typing before the step is there would fill the previous
  // one.
  await expect(page.getByRole('heading', { name: label })).toBeVisible()
  await page.keyboard.type(text)
  // If the second click counted, it would skip a step, and the next call wouldn't find its
  // heading.
  await button(page, 'Далее').dblclick()
}

async function typeAnswers(page: Page): Promise<void> {
  await typeStep(page, /^Сон/, '8')
  await typeStep(page, /^Энергия/, '7')
  await typeStep(page, /^Как самочувствие/, 'Сплю по семь часов')
  await expect(page.getByRole('heading', { name: 'Обзор и отправка' })).toBeVisible()
}

/**
 * Question ids are left out, which `toMatchObject` tolerates; the order and number of the answers
 * still count.
 */
const ANSWERS = [{ answerText: '8' }, { answerText: '7' }, { answerText: 'Сплю по семь часов' }]

test('a check-in goes on where the client was, whatever becomes of page and answers', async ({
  page,
  request,
  signIn,
}) => {
  const client = await signIn('client')
  const id = await findPending(client)
  // Makes API answers a second late, so the form has to cope with a slow connection from sign-in
  // on.
  await cause(request, { path: '/api/*', delayMs: 1000 })
  await signInAs(page, CLIENT)
  await page.getByRole('button', { name: /^Чек-ин до/ }).click()
  await expect(page.getByLabel('Вес утром натощак')).toBeFocused()
  await page.keyboard.type('725')
  await page.keyboard.press('Enter')
  await expect(page.getByText('не больше 500 кг')).toBeVisible()
  // Selects the refused 725, so that the new weight replaces it instead of being appended.
  await page.keyboard.press('Control+A')
  await page.keyboard.type('72,5')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { name: 'Замеры' })).toBeVisible()
  // Enter on an empty girth skips it: four fields are passed, but only 89.5 and 96 are stored.
  for (const girth of ['89,5', '', '96', '']) {
    await page.keyboard.type(girth)
    await page.keyboard.press('Enter')
  }
  await choosePhonePhoto(page, button(page, 'Загрузить фото: Спереди'))
  await expect(page.getByText('Фото загружено')).toBeVisible()
  await expect(button(page, 'Загрузить фото: Сбоку')).toBeFocused()
  await page.reload() // phones may unload the page while the camera is open
  await expect(page.getByText('Загружено')).toBeVisible()

  await cause(request, { path: '/_storage/', status: 503, times: 3 })
  await choosePhonePhoto(page, button(page, 'Загрузить фото: Сбоку'))
  await expect(button(page, 'Повторить загрузку фото: Сбоку')).toBeVisible({ timeout: 20_000 })
  // A failed upload doesn't block the way; the photo is listed as not yet uploaded at the final
  // review.
  await button(page, 'Далее').click()
  await typeAnswers(page)
  await expect(page.getByRole('region', { name: 'Ещё не загружено' })).toContainText('Сбоку')

  await expect(page.getByText('Ошибка загрузки фото')).toBeHidden() // of the first try
  await request.post('/_control/outage', { data: { api: true } })
  await button(page, 'Отправить').click()
  await expect(page.getByText(/Не удалось подключиться|Ошибка загрузки фото/).first()).toBeVisible()
  await expect(button(page, 'Отправить')).toBeEnabled() // else the first press gets through after the outage
  await request.post('/_control/outage', { data: { api: false } })
  // Clears what is left of the earlier faults, the general delay included. It must come before the
  // next two are set, or it would remove them as well.
  await request.delete('/_control/faults')
  // The server handles the submission, but its answer is lost. The page has to find out that the
  // check-in was sent, not send it again.
  await cause(request, { method: 'POST', path: SUBMIT, drop: 'after', times: 1 })
  // The start page first shows stored data, in which the check-in is still open.
  await cause(request, { path: '/api/v1.0/my/dashboard', delayMs: 10_000 })
  await button(page, 'Отправить').click()
  await expect(page.getByText('Чек-ин отправлен!')).toBeVisible({ timeout: 20_000 })
  await expect(page.getByText('Следующий чек-ин')).toBeVisible()

  // The photo that failed before must be among the two stored, and the typed 72,5 has become the
  // number 72.5.
  expect(await readBody<Checkin>(client.get(`my/check-ins/${id}`))).toMatchObject({
    status: 'submitted',
    data: {
      weight: 72.5,
      measurements: [{ value: 89.5 }, { value: 96 }],
      photos: [{ poseId: 1 }, { poseId: 2 }],
      answers: ANSWERS,
    },
  })
  const sent = await readBody<unknown[]>(request.get(`/_control/requests?path=${SUBMIT}`))
  // Neither the press during the outage nor the lost answer may lead to a second submission.
  expect(sent).toHaveLength(1)
})

test('what one tab sends is done in the other, too', async ({ page, context, signIn }) => {
  const client = await signIn('client')
  const address = `/c/checkin/${await findPending(client)}`
  await signInAs(page, CLIENT)
  await page.goto(address)
  await typeStep(page, /^Вес утром/, '72,5')
  await button(page, 'Далее').click()
  await button(page, 'Далее').click()
  // Waits for the storage: the test switches tabs without the `blur` event that stores input at once.
  const readDevice = () => page.evaluate(() => Object.values(localStorage).join())
  // Steps count from 0: weight is 0, measurements 1, photos 2, so three moves lead to 3, the first
  // question.
  await expect.poll(readDevice).toContain('"step":3')
  const other = await context.newPage()
  await other.goto(address)
  await typeAnswers(other)
  // The first tab takes over what was typed in the second, without a reload.
  await expect(page.getByLabel(/^Сон/)).toHaveValue('8')
  await button(other, 'Отправить').click()
  await expect(other.getByText('Чек-ин отправлен!')).toBeVisible()
  await expect(page.getByText('Ожидает проверки тренером')).toBeVisible()
  await expect(page.getByText('72.5 кг')).toBeVisible()
})

test('a check-in that is closed or cancelled meanwhile leaves what was typed', async ({
  page,
  signIn,
}) => {
  const client = await signIn('client')
  const trainer = await signIn('trainer')
  const id = await findPending(client)
  await signInAs(page, CLIENT)
  await page.goto(`/c/checkin/${id}`)
  await typeStep(page, /^Вес утром/, '72,5')
  await button(page, 'Далее').click()
  await button(page, 'Далее').click()
  await typeAnswers(page)
  // Closes the check-in with another weight than the 72.5 typed in the page, so the two can be
  // told apart below.
  await trainer.post(`check-ins/${id}/submit`, { weight: 73 })
  await button(page, 'Отправить').click()
  await expect(page.getByRole('heading', { name: 'Чек-ин уже закрыт' })).toBeVisible()
  // The client's own text stays readable beside the weight that the trainer sent.
  await expect(page.getByText('Сплю по семь часов')).toBeVisible()
  await expect(page.getByText('73 кг')).toBeVisible()
})
