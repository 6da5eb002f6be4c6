/*
 * Takes a trainer through the wizard that creates a client, and checks both the messages on the
 * page and what the server has stored. openWizard and enter lead to the last step, where create
 * sends the client, the program, the nutrition plan and the check-in template. Faults are set
 * before the press that they should meet, so that single requests are refused, lost or delayed.
 * The tests then read the clients back through a separate session, to see that nothing is missing,
 * made twice or given to a namesake.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import type { Client, ClientPage } from '@/domain/client'
import type { NutritionPlan } from '@/domain/nutrition'
import type { ProgramSummary } from '@/domain/program'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
/**
 * The writes that follow “Создать клиента”, as patterns for faults. The plan has no star because
 * one test also compares the end of a real address with it.
 */
const REQUESTS = {
  client: '/api/v1.0/clients',
  program: '/api/v1.0/programs/from-*',
  plan: '/api/v1.0/nutrition-plans',
  checkins: '/api/v1.0/clients/*/check-in-templates',
}

/**
 * Without exact, a string matches any part of a name, so short names can find more than one
 * button.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })
const next = (page: Page) => button(page, 'Далее').click()
const create = (page: Page) => button(page, 'Создать клиента').click()
const number = (page: Page, name: string) => page.getByRole('spinbutton', { name })
/**
 * The entries of the list whose group has this name, which keeps program templates apart from
 * check-in templates.
 */
const list = (page: Page, name: string) => page.getByRole('group', { name }).getByRole('listitem')

const setFault = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

async function openWizard(page: Page): Promise<void> {
  await signIn(page, TRAINER)
  await page.goto('/clients')
  await page.getByRole('link', { name: 'Пригласить клиента' }).first().click()
  // The first field has to take the focus by itself: the keyboard test starts typing without a
  // click.
  await expect(page.getByLabel('Имя')).toBeFocused()
}

/** Fills in all steps but the last. */
async function enter(page: Page, firstName: string): Promise<void> {
  await page.getByLabel('Имя').fill(firstName)
  await page.getByLabel('Фамилия').fill('Соколова')
  await next(page)
  // Leaves the goal step with its preset, which is stored as goalId 1. The test with the namesake
  // relies on that.
  await next(page)
  await page.getByLabel('Название программы').fill('Старт')
  await next(page)
  await number(page, 'Калории').fill('2000')
  await button(page, 'Сбалансированное').click()
  await page.getByLabel('Рекомендации').fill('Больше воды')
  await next(page)
  await list(page, 'Шаблон чек-ина').getByRole('button').first().click()
  await next(page)
  // Makes sure that the last step is open before a caller presses “Создать клиента”.
  await expect(heading(page, 'Отправка')).toBeVisible()
}

/** All clients with this name. */
async function readClients(request: APIRequestContext, searchTerm: string) {
  // A session of its own reads from the server, so the result doesn't depend on what the page
  // shows.
  const trainer = await Session.start(request, TRAINER)
  const { items } = await readBody<ClientPage>(trainer.get(`clients?searchTerm=${searchTerm}`))
  const read = async (id: string) => ({
    client: await readBody<Client>(trainer.get(`clients/${id}`)),
    programs: await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${id}`)),
    plan: await readBody<NutritionPlan>(trainer.get(`nutrition-plans/${id}`)),
  })
  // Promise.all keeps the order of the list, which callers use to tell the new client from a
  // former one.
  return Promise.all(items.map(({ id }) => read(id)))
}

test('somebody new is entered by keyboard alone', async ({ page, request, isMobile }) => {
  test.skip(isMobile, 'phones have no Tab key')
  await openWizard(page)
  const keys = page.keyboard
  // Presses Tab after each text, so the focus ends one stop behind the last field.
  const type = async (...texts: string[]) => {
    for (const text of texts) {
      await keys.type(text)
      await keys.press('Tab')
    }
  }
  const isAt = (step: string) => expect(heading(page, step)).toBeVisible()
  // The weight is typed with a decimal comma and has to be stored as 62.5. The last Tab leaves the
  // weight field, and Enter then goes on to the next step.
  await type('Инга', 'Орлова', '31', '168', '62,5')
  await keys.press('Enter')
  await isAt('Цель')
  // The names stand for the two stops of Tab. Space then picks the second goal, which is stored as
  // goalId 2.
  for (const _ of ['Набор массы', 'Сушка']) await keys.press('Tab')
  await keys.press('Space')
  // Pressing through the locator focuses the button first, so the number of Tabs up to it doesn't
  // matter.
  await button(page, 'Далее').press('Enter')
  // Typed without a Tab or click, so the name of the program has to have the focus when its step
  // opens.
  await keys.type('Сила')
  await keys.press('Enter')
  await isAt('Питание')
  await type('2000', '150', '70', '190')
  // Goes back into the last field, as Enter has to work from within a field too.
  await keys.press('Shift+Tab')
  await keys.press('Enter')
  await isAt('Шаблоны')
  await keys.press('Tab')
  // Space takes the choice to set up no check-in: the message below is matched exactly and doesn't
  // mention one.
  await keys.press('Space')
  await button(page, 'Далее').press('Enter')
  await expect(page.getByText('31 год · 168 см · 62,5 кг')).toBeVisible()
  // The starting date depends on the day of the run, so only its form is checked.
  await expect(page.getByText(/ · с \d{1,2} [а-я]+/)).toBeVisible()
  await button(page, 'Создать клиента').press('Enter')
  await expect(
    page.getByText('Клиент создан. Программа создана. Питание настроено', { exact: true }),
  ).toBeVisible()
  await expect(page).toHaveURL(/\/clients\/[^/]+\/program$/)
  await expect(heading(page, 'Сила')).toBeVisible()

  const [stored] = await readClients(request, 'Орлова')
  // Fields that aren't named here are ignored, but an array has to match in length, so there must
  // be exactly one program.
  expect(stored).toMatchObject({
    client: { firstName: 'Инга', age: 31, height: 168, startWeight: 62.5, goalId: 2, levelId: 1 },
    programs: [{ name: 'Сила', status: 'Draft' }],
    plan: { calories: 2000, protein: 150, fat: 70, carbs: 190 },
  })
  await button(page, 'Создать ссылку').click()
  await expect(page.getByText(/\/invite\/[\w-]+$/)).toBeVisible()
})

test('what was refused is sent again as it was entered, and nothing is made twice', async ({
  page,
  request,
}) => {
  await openWizard(page)
  await enter(page, 'Юлия') // another client has the same name
  // A plain refusal comes first: no client is made, one message appears, and the form keeps its
  // entries for the next press.
  await setFault(request, { method: 'POST', path: REQUESTS.client, status: 500, times: 1 })
  await create(page)
  await expect(page.getByText('Ошибка при создании клиента')).toHaveCount(1)

  // The client and the program are stored though their answers are lost. The plan is refused twice
  // and the check-in is dropped once. So the first press leaves plan and check-in open, the first
  // “Повторить” settles the check-in but meets the second refusal of the plan, and the second
  // “Повторить” settles the plan.
  const lost = { method: 'POST', drop: 'after', times: 1 }
  await setFault(request, { ...lost, path: REQUESTS.client })
  await setFault(request, { ...lost, path: REQUESTS.program })
  await setFault(request, { method: 'POST', path: REQUESTS.plan, status: 500, times: 2 })
  await setFault(request, { method: 'POST', path: REQUESTS.checkins, drop: 'before', times: 1 })
  await create(page)
  await expect(
    page.getByText('Клиент создан. Программа создана. Ошибка: Питание, Чек-ин'),
  ).toBeVisible()
  await expect(heading(page, 'Старт')).toBeVisible()
  await button(page, 'Повторить').click()
  await expect(page.getByText('Чек-ин настроен. Ошибка: Питание')).toBeVisible()
  await expect(button(page, 'Повторить')).toHaveCount(1) // the former toast has disappeared
  await button(page, 'Повторить').click()
  await expect(page.getByText('Питание настроено')).toBeVisible()
  await expect(button(page, 'Повторить')).toHaveCount(0)

  // Relies on the new client standing before the former one in the list. A third entry would mean
  // that sending again had made the client twice.
  const [created, former, ...others] = await readClients(request, 'Юлия Соколова')
  expect(others).toEqual([])
  // The program must not have gone to the other client of the same name.
  expect(former?.programs.map(({ name }) => name)).not.toContain('Старт')
  expect(created).toMatchObject({
    client: { checkInAssignments: [{ frequencyId: 1 }] },
    programs: [{ name: 'Старт' }],
    plan: { calories: 2000, recommendations: 'Больше воды' },
  })
})

test('a namesake who appears meanwhile is not taken for the new client', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, TRAINER)
  await openWizard(page)
  await enter(page, 'Инга')
  // The goal differs from the preset of the wizard, so that the two clients can be told apart at
  // the end.
  const figures = { age: null, height: null, startWeight: null, goalId: 2, levelId: 1 }
  const namesake = { firstName: 'Инга', lastName: 'Соколова', ...figures }
  expect((await trainer.post('clients', namesake)).status()).toBe(201)
  // This request never arrives, yet a client with the same name exists by now. The page has to
  // report the failure instead of opening the namesake's card.
  await setFault(request, { method: 'POST', path: REQUESTS.client, drop: 'before', times: 1 })
  await create(page)
  await expect(page.getByText('Не удалось подключиться к серверу')).toBeVisible()

  // This time the client is made and the answer is lost, so the page has to find the new one of
  // the two.
  await setFault(request, { method: 'POST', path: REQUESTS.client, drop: 'after', times: 1 })
  await create(page)
  await expect(heading(page, 'Старт')).toBeVisible()
  const { items } = await readBody<ClientPage>(trainer.get('clients?searchTerm=Инга Соколова'))
  // 2 is the namesake and 1 is the client from the wizard. A second copy would add another 1.
  expect(items.map(({ goalId }) => goalId).sort()).toEqual([1, 2])
})

test('“Далее” says what is missing, and lists that they are not there', async ({
  page,
  request,
}) => {
  // Set before the wizard opens and without a limit, so the lists keep failing until the faults
  // are deleted below.
  for (const path of ['*/templates', '*/check-in-templates']) {
    await setFault(request, { method: 'GET', path, status: 500 })
  }
  await openWizard(page)
  // Presses “Далее” and expects a complaint instead of the next step. Several fields may show the
  // same words, so the first is enough.
  const misses = async (words: string) => {
    await next(page)
    await expect(page.getByText(words).first()).toBeVisible()
  }
  await misses('Обязательное поле')
  await page.getByLabel('Имя').fill('Инга')
  await number(page, 'Возраст').fill('8')
  await misses('Введите целое число от 10 до 110')
  // An age of 8 was refused, but an empty one is fine, and the two presses below pass the personal
  // data and the goal.
  await number(page, 'Возраст').fill('')
  await next(page)
  await next(page)
  await misses('Обязательное поле')
  await button(page, /^Из шаблона/).click()
  await expect(page.getByText('Не удалось загрузить шаблоны')).toBeVisible()
  await misses('Выберите шаблон')
  await request.delete('/_control/faults')
  // The list is loaded again on the spot, without leaving the step or losing the entries.
  await button(page, 'Повторить').click()
  await list(page, 'Шаблон программы').getByRole('button').first().click()
  // One more than the longest duration allowed. Left empty, the field is accepted.
  await number(page, 'Длительность').fill('53')
  await misses('Целое число от 1 до 52')
  await number(page, 'Длительность').fill('')
  await next(page)
  await misses('Введите число')
  await number(page, 'Калории').fill('900')
  await misses('Минимум 1000')
  // Skipping the plan also lifts the check of its fields: the 900 that was just refused is still
  // entered.
  await page.getByText('Пропустить план питания').click()
  await next(page)
  await misses('Выберите шаблон или пропустите настройку')
  await page.getByText('Пропустить', { exact: true }).click()
  await next(page)
  await create(page)
  // The program comes from a template, so it is “назначена” and not “создана”. The exact match
  // shows that the skipped plan and check-in are not mentioned.
  await expect(page.getByText('Клиент создан. Программа назначена', { exact: true })).toBeVisible()
  await expect(page).toHaveURL(/\/program$/)
})

test('nobody loses what they entered, and the new card opens over no other page', async ({
  page,
  request,
}) => {
  await openWizard(page)
  await enter(page, 'Инга')
  await button(page, 'Назад').click()
  await page.goBack()
  // Going back in the browser must not throw the entries away: the page offers a way to return to
  // them.
  await button(page, 'Вернуться').click()
  // The second click of the pair must not do anything on the last step, whose summary has to be
  // still there.
  await button(page, 'Далее').dblclick()
  await expect(page.getByText('Инга Соколова')).toBeVisible()

  await setFault(request, { method: 'POST', path: REQUESTS.plan, delayMs: 3000 })
  // Starts waiting before the press, as a request that is sent earlier would be missed.
  const planRequest = page.waitForRequest((sent) => sent.url().endsWith(REQUESTS.plan))
  await create(page)
  await planRequest
  // Leaves the wizard while the plan is held up for three seconds. The rest of the work has to
  // finish and be reported, but the page that is now open must stay.
  await page.getByRole('link', { name: 'Программы', exact: true }).click()
  await expect(heading(page, 'Программы')).toBeVisible()
  await expect(page.getByText(/Питание настроено. Чек-ин настроен$/)).toBeVisible()
  await expect(page).toHaveURL(/\/programs$/)
})

test('nobody is asked to choose from nothing', async ({ page, request }) => {
  // Each empty answer has the shape of its own list: one is a page with a total, the other a bare
  // array.
  const answers = { '*/templates': { items: [], totalCount: 0 }, '*/check-in-templates': [] }
  for (const [path, body] of Object.entries(answers)) {
    await setFault(request, { method: 'GET', path, status: 200, body })
  }
  await openWizard(page)
  await page.getByLabel('Имя').fill('Инга')
  await next(page)
  await next(page)
  await expect(button(page, 'Из шаблона Нет шаблонов')).toBeDisabled()
  await button(page, /^Пропустить/).click()
  await next(page)
  await page.getByText('Пропустить план питания').click()
  await next(page)
  await expect(page.getByText('Создайте шаблон в разделе «Чек-ины»')).toBeVisible()
  // With no template to choose, the step lets the trainer pass without an explicit skip.
  await next(page)
  await create(page)
  await expect(page.getByText('Клиент создан', { exact: true })).toBeVisible()
  // Without a program, the new card opens on its overview.
  await expect(page).toHaveURL(/\/overview$/)
})
