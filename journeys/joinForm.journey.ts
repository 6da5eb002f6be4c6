/*
 * Browser journeys that take a visitor through the registration form behind a join link, up to
 * signing in to the client area. The helpers each fill one step and must run in the order of the
 * form: account, questions, consents, then sign-in. Faults are planted in the service through its
 * control address before the step they disturb. What came of a registration is then read back
 * through a trainer's own session, apart from the page. The typed values are repeated in those
 * checks, so both must change together.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import type { Client, ClientPage } from '@/domain/client'
import type { OnboardingLink } from '@/domain/onboarding'
import type { QuestionnaireResponses } from '@/domain/questionnaire'

import { findClient, readBody } from './support/answers'
import { expect } from './support/journey'
import { choosePhonePhoto } from './support/phonePhoto'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn as signInAs } from './support/signIn'

const PASSWORD = 'Palvano-demo-1'
const LINK = '/api/v1.0/public/onboarding/*'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const heading = (page: Page, name: string) => page.getByRole('heading', { name })

/**
 * Await this before the action it should disturb, or the request may get through before the fault
 * exists. With `times: 1` the fault hits one request and the next attempt passes.
 */
const cause = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

/** Types without pauses. Tab also stops at the buttons that show the passwords. */
async function typeAccount(page: Page, email = 'katya.orlova@mail.test'): Promise<void> {
  // Only the first field is found by its label. The others are reached by Tab alone, so the order
  // of the texts below is the order of the focus stops, and a new field in the form needs an entry
  // at its place.
  await page.getByLabel('Имя').focus()
  const figures = ['31', '168', '62,5', 'Левое колено: без прыжков']
  const account = [email, PASSWORD, '', PASSWORD, '', '8 (921) 555-30-18', 'katya_orlova']
  // An empty text types nothing and just moves on by one stop, as after each password.
  for (const text of ['Екатерина', 'Орлова', '', '', ...figures, ...account]) {
    await page.keyboard.type(text)
    // The last field gets no Tab, so that Enter is pressed inside it and completes the step. The
    // check goes by value, so no other text may equal this one.
    if (text !== 'katya_orlova') await page.keyboard.press('Tab')
  }
  await page.keyboard.press('Enter')
}

async function answerQuestions(page: Page): Promise<void> {
  await page.getByLabel('Чего хотите добиться').fill('Пробежать десять километров к маю')
  await page.getByLabel('Сколько вы уже тренируетесь?').selectOption('Меньше года')
  await page.getByRole('checkbox', { name: 'Гантели' }).click()
  await page.getByRole('checkbox', { name: 'Зал' }).click()
  await page.getByLabel('Сколько раз в неделю').fill('3')
  await page.getByLabel('Травмы, операции').fill('Нет')
  // A date field takes the ISO form whatever the page displays: the summary shows this day as "20
  // апр. 2026", while the stored answer stays "2026-04-20".
  await page.getByLabel('Когда в последний раз').fill('2026-04-20')
}

/**
 * Call this once per visit to the step. Each consent is toggled by a click, so a second call on
 * boxes still ticked would clear them; later attempts press the button alone.
 */
async function send(page: Page): Promise<void> {
  await page.getByRole('checkbox', { name: /персональных данных/ }).click()
  await page.getByRole('checkbox', { name: /данных о здоровье/ }).click()
  await button(page, 'Отправить').click()
}

/** Signs in; the e-mail field must be prefilled. */
async function enterClientArea(page: Page, email: string): Promise<void> {
  await expect(page.getByLabel('Email')).toHaveValue(email)
  await page.getByLabel('Пароль').fill(PASSWORD)
  await button(page, 'Войти').click()
  // Sign-in ends with a navigation, and without this wait the checks below could still meet the
  // old page.
  await page.waitForURL(({ pathname }) => pathname.startsWith('/c'))
  await expect(page.getByRole('main')).toContainText('Екатерина')
  // This also passes when there is no dialog at all; it fails only if one stays open over the
  // client area.
  await expect(page.getByRole('dialog')).toBeHidden()
}

/**
 * Only the total is wanted, so a page of one client is enough.
 */
const countClients = async (trainer: Session): Promise<number> =>
  (await readBody<ClientPage>(trainer.get('clients?pageSize=1'))).totalCount

test('a stranger becomes a client on the phone of the trainer', async ({
  page,
  request,
  signIn,
}) => {
  await signInAs(page, 'trainer@palvano.test')
  // The first photo upload is cut off once, so the first attempt fails and the repeat succeeds.
  await cause(request, { path: `${LINK}/upload-photo`, drop: 'before', times: 1 })
  // The answer about the link comes 1.5 seconds late, so the form has to cope with a slow start.
  await cause(request, { path: LINK, delayMs: 1500 })
  await page.goto('/join/marina')
  await expect(heading(page, 'Заполните анкету')).toBeVisible()
  // The code has to vanish from the address once the form is open: "/join/marina" becomes "/join".
  expect(new URL(page.url()).pathname).toBe('/join')
  await typeAccount(page)

  await expect(heading(page, 'Инструкция от тренера')).toBeFocused()
  await choosePhonePhoto(page, button(page, 'Добавить фото'))
  await expect(page.getByText('Фото не загружено')).toBeVisible()
  await button(page, 'Повторить').click()
  await expect(page.getByText('Фото не загружено')).toBeHidden()
  // The second photo can be chosen only when the button accepts input again.
  await expect(button(page, 'Добавить фото')).toBeEnabled()
  await choosePhonePhoto(page, button(page, 'Добавить фото'))
  // Poses are preselected in turn: `nth` counts from zero, so this is the second photo, and it
  // must start with pose 2.
  await expect(page.getByLabel('Поза').nth(1)).toHaveValue('2')
  await button(page, 'Далее').click() // while the second photo is being uploaded

  await answerQuestions(page)
  // The offer opens in the same tab, so coming back tests that the answers typed so far outlive
  // leaving the form.
  await page.getByRole('link', { name: 'Оферта' }).click()
  await expect(page.getByRole('article')).toBeVisible()
  await page.goBack()
  await expect(page.getByLabel('Травмы, операции')).toHaveValue('Нет')
  await button(page, 'Далее').click()

  await expect(page.getByRole('main')).toContainText('Гантели, Зал')
  await expect(page.getByRole('main')).toContainText('20 апр. 2026')
  // The browser's own back button must lead from the summary to the questions, with the answers
  // still in place.
  await page.goBack()
  await expect(page.getByRole('checkbox', { name: 'Гантели' })).toBeChecked()
  await button(page, 'Далее').click()
  await send(page)
  await expect(heading(page, 'Регистрация завершена!')).toBeVisible()
  await button(page, 'Войти в личный кабинет').click()
  await expect(page.getByLabel('Пароль')).toBeVisible()
  await page.goBack()
  await page.reload() // as after the phone has unloaded the page
  await expect(heading(page, 'Регистрация завершена!')).toBeVisible()
  // The sign-in page is reached again through the history after a reload, and the e-mail must be
  // prefilled even then.
  await page.goForward()
  await enterClientArea(page, 'katya.orlova@mail.test')

  const trainer = await signIn('trainer')
  const id = await findClient(trainer, { searchTerm: 'Екатерина Орлова' })
  // The figures typed as text must arrive as numbers: "62,5" with a decimal comma becomes 62.5.
  // The phone number keeps the spaces and brackets it was typed with.
  expect(await readBody<Client>(trainer.get(`clients/${id}`))).toMatchObject({
    age: 31,
    height: 168,
    startWeight: 62.5,
    contraindications: ['Левое колено: без прыжков'],
    phone: '8 (921) 555-30-18',
    telegramUsername: 'katya_orlova',
  })
  const told = await readBody<QuestionnaireResponses>(
    trainer.get(`questionnaires/responses/client/${id}`),
  )
  // Two photos, not three or one: the repeated upload may not count twice, and the one still under
  // way when the form moved on may not be lost.
  expect(told.onboardingPhotoUrls).toHaveLength(2)
  // The answers come in the order of the questions, and the two ticked boxes are joined into a
  // single text.
  expect(told.responses[0]?.answers.map(({ answerText }) => answerText)).toEqual([
    'Пробежать десять километров к маю',
    'Меньше года',
    'Гантели, Зал',
    '3',
    'Нет',
    '2026-04-20',
  ])
})

test('a lost answer makes one account and one client, and nothing secret goes astray', async ({
  page,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer2')
  // Taken before the form is sent, so that the check needs only the difference and not a fixed
  // number of clients.
  const before = await countClients(trainer)
  const printed: string[] = []
  // The listener has to be there before the first navigation, since messages printed earlier would
  // be missed.
  page.on('console', (message) => printed.push(message.text()))
  await page.goto('/join/timur')
  await typeAccount(page)
  // Both faults wait on the same path and are used up in this order: the first attempt is answered
  // with 429, the second reaches the service but loses its answer.
  await cause(request, { path: `${LINK}/submit`, status: 429, times: 1 })
  await cause(request, { path: `${LINK}/submit`, drop: 'after', times: 1 })
  await send(page)
  await expect(page.getByRole('main')).toContainText('Слишком много попыток')
  await button(page, 'Отправить').click()
  await expect(heading(page, 'Ответ от сервера не получен')).toBeVisible()

  await button(page, 'Вернуться к форме').click()
  await button(page, 'Назад').click()
  // The repeat is sent with another address and is still told that an account exists, while the
  // number of clients has grown by just one. Recognising a repeat therefore cannot rest on the
  // e-mail alone.
  await page.getByLabel('Email').fill('another@mail.test')
  await button(page, 'Далее').click()
  await button(page, 'Отправить').click()
  await expect(page.getByRole('main')).toContainText('У вас уже есть аккаунт')
  expect(await countClients(trainer)).toBe(before + 1)

  // Spreading copies the entries of both storages into plain objects, so that keys and values are
  // searched together as one text.
  const stored = await page.evaluate(() =>
    JSON.stringify([{ ...localStorage }, { ...sessionStorage }]),
  )
  expect(stored).not.toMatch(/Екатерина|katya|Palvano-demo/)
  const log = await readBody<{ path: string; body: unknown }[]>(request.get('/_control/requests'))
  // The submission has to carry the personal data and is left out. The bodies of all other
  // requests, like the console, may contain neither that data nor the code of the link.
  const others = log.filter(({ path }) => !path.endsWith('/submit'))
  expect(JSON.stringify([printed, others.map(({ body }) => body)])).not.toMatch(
    /timur|katya|Palvano-demo/,
  )

  await button(page, 'Войти в личный кабинет').click()
  // The first address is expected here, not the one typed later, because the account was made by
  // the attempt whose answer got lost.
  await enterClientArea(page, 'katya.orlova@mail.test')
})

test('without a network nothing is sent, and nothing that was entered is lost', async ({
  page,
  context,
  request,
}) => {
  await page.goto('/join/marina')
  await typeAccount(page)
  await expect(heading(page, 'Инструкция от тренера')).toBeFocused()
  await context.setOffline(true)
  await choosePhonePhoto(page, button(page, 'Добавить фото'))
  await expect(page.getByText('Фото не загружено')).toBeVisible()
  await context.setOffline(false)
  // A photo that could not be uploaded does not block the way: the form goes on without it.
  await button(page, 'Далее').click()
  await answerQuestions(page)
  await button(page, 'Далее').click()

  await context.setOffline(true)
  await send(page)
  await expect(page.getByRole('main')).toContainText('Нет подключения к интернету')
  await context.setOffline(false)
  // An empty log shows that neither the photo nor the submission reached the service while the
  // browser was offline.
  expect(await readBody(request.get(`/_control/requests?path=${LINK}/*`))).toEqual([])

  // Here the request is lost instead of the answer. The page cannot tell the two apart, so it
  // shows the same heading as when the account was created.
  await cause(request, { path: `${LINK}/submit`, drop: 'before', times: 1 })
  await button(page, 'Отправить').click()
  await expect(heading(page, 'Ответ от сервера не получен')).toBeVisible()
  // With the sign-in page out of reach, the visitor must be told so and must still find the
  // entered data on returning to the form.
  await context.setOffline(true)
  await button(page, 'Проверить вход').click()
  await expect(page.getByText('Страница входа не отвечает')).toBeVisible()
  await button(page, 'Вернуться к форме').click()
  await expect(page.getByRole('main')).toContainText('katya.orlova@mail.test')
})

test('a tab remembers that it never heard what became of a registration', async ({
  page,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer2')
  // The link admits a single registration, so after the lost answer the way on is to sign in, not
  // to send again.
  const link = await readBody<OnboardingLink>(
    trainer.post('onboarding-links', { maxUses: 1, expiryDays: 7 }),
  )
  await page.goto(`/join/${link.code}`)
  await typeAccount(page)
  await cause(request, { path: `${LINK}/submit`, drop: 'after', times: 1 })
  await send(page)
  await expect(heading(page, 'Ответ от сервера не получен')).toBeVisible()
  // The reload discards everything held in the memory of the page, yet the offer to check the
  // sign-in has to remain.
  await page.reload()
  await button(page, 'Проверить вход').click()
  // Typed by hand because the helper below expects the address to be in the field already.
  await page.getByLabel('Email').fill('katya.orlova@mail.test')
  await enterClientArea(page, 'katya.orlova@mail.test')
})

test('a link may end before the form does', async ({ page, signIn }) => {
  // Without a code there is no link to look up, which gives a different heading from a link that
  // has ended.
  await page.goto('/join')
  await expect(heading(page, 'Ссылка недействительна')).toBeVisible()
  for (const [code, reason] of [
    ['marina-full', 'По этой ссылке больше нельзя зарегистрироваться'],
    ['marina-late', 'Срок действия этой ссылки истёк'],
    ['marina-off', 'Ссылка больше недействительна'],
  ] as const) {
    await page.goto(`/join/${code}`)
    await expect(heading(page, 'Ссылка больше не активна')).toBeVisible()
    await expect(page.getByText(reason)).toBeVisible()
  }

  await page.goto('/join/timur')
  await typeAccount(page)
  await expect(heading(page, 'Проверьте данные')).toBeFocused()
  const trainer = await signIn('trainer2')
  // The first link in the list has to be the one the form was opened with, or deleting it would
  // leave the form working.
  const [link] = await readBody<OnboardingLink[]>(trainer.get('onboarding-links'))
  // The link goes away while the form is already filled in, so the refusal comes only on sending,
  // and the entered data must stay on the page.
  await trainer.delete(`onboarding-links/${link?.id}`)
  await send(page)
  await expect(page.getByRole('main')).toContainText('Ссылка больше недействительна')
  await expect(page.getByRole('main')).toContainText('katya.orlova@mail.test')
})
