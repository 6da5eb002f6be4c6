/*
 * Drives the profile, settings, support and feedback pages in a browser, from deleting an account
 * to sending a letter with a file attached. Where the service has to misbehave, a test first posts
 * a fault to /_control/faults, then acts on the page, and may read /_control/requests afterwards
 * to see what was really sent. A fault must be in place before the click it is meant for. The same
 * two accounts serve all the tests, one of which deletes the client, so each test depends on
 * finding both accounts intact when it starts.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { PASSWORD } from './support/session'
import { signIn } from './support/signIn'

const CLIENT = 'client@palvano.test'
const TRAINER = 'trainer@palvano.test'

const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8BQDwAEhQGAhKmMIQAAAABJRU5ErkJggg==',
  'base64',
)
const PHOTO = { name: 'photo.png', mimeType: 'image/png', buffer: PICTURE }
/**
 * The zeros are appended, so the picture's own bytes stay intact at the front. Their 5 * 1024 *
 * 1024 = 5,242,880 bytes alone push the file over 5 MiB, while name and type remain those of
 * PHOTO.
 */
const HUGE_PHOTO = { ...PHOTO, buffer: Buffer.concat([PICTURE, Buffer.alloc(5 * 1024 * 1024)]) }

const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { level: 1, name })
/**
 * The exact match keeps a short name such as "Войти" from also finding buttons whose longer names
 * contain it, which would make the locator ambiguous and fail the click.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

const addFault = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

async function choose(page: Page, buttonName: string, file: typeof PHOTO): Promise<void> {
  // Listening starts before the click and is deliberately not awaited here: awaiting it now would
  // block, since the click that opens the chooser comes after, and listening later could miss the
  // event.
  const chooser = page.waitForEvent('filechooser')
  await button(page, buttonName).click()
  await (await chooser).setFiles(file)
}

test('a client deletes the account through lost answers and follows it on another device', async ({
  page,
  request,
  browser,
}) => {
  await signIn(page, CLIENT)
  await page.goto('/c/profile')
  await button(page, 'Удалить аккаунт').click()
  // Once the first click has taken effect, more than one button can carry this name, and a plain
  // locator would then fail as ambiguous. The last one in document order leads on to the dialog.
  await button(page, 'Удалить аккаунт').last().click()
  const dialog = page.getByRole('dialog', { name: 'Удалить аккаунт' })
  const password = dialog.getByLabel('Пароль', { exact: true })
  const submit = dialog.getByRole('button', { name: 'Удалить аккаунт' })
  await password.fill('not this one')
  await submit.click()
  await expect(dialog.getByRole('alert')).toHaveText('Неверный пароль')
  await expect(password).toBeFocused()

  const path = '/api/v1.0/my/account/deletion-requests'
  // Set after the attempt with the wrong password, so that attempt still gets its answer and can
  // show the alert.
  await addFault(request, { method: 'POST', path, drop: 'after' })
  await password.fill(PASSWORD)
  await submit.click()
  await expect(heading(page, 'Удаление аккаунта')).toBeVisible()
  // 43 characters are what 32 bytes take in base64url without padding: 256 bits at 6 bits a
  // character give 42.67, rounded up.
  await expect(page.getByLabel('Код удаления')).toHaveValue(/^[\w-]{43}$/)
  const link = await page.getByLabel('Ссылка для проверки статуса').inputValue()
  await page.reload()
  await expect(page.getByLabel('Ссылка для проверки статуса')).toHaveValue(link)
  const sent = await (await request.get(`/_control/requests?path=${path}`)).json()
  // The submit button was clicked twice, the refused password included, yet five requests arrived.
  // At least three were therefore sent without another click, and still the page ended up with one
  // code and one link.
  expect(sent).toHaveLength(5)

  // A new context shares no cookies or storage with the first, so the status page has to work from
  // the link alone.
  const otherDevice = await browser.newContext()
  const status = await otherDevice.newPage()
  await status.goto(link)
  await expect(heading(status, 'Статус удаления аккаунта')).toBeVisible()
  await expect(status.getByRole('heading', { level: 2 })).toBeVisible()
  // The deletion finishes some time after the request, so the whole block is repeated. The short
  // timeout inside makes a miss lead to the next reload soon instead of waiting long on a stale
  // page.
  await expect(async () => {
    await status.reload()
    await expect(status.getByText('Аккаунт удалён')).toBeVisible({ timeout: 1000 })
  }).toPass()

  await status.goto('/welcome')
  await status.getByRole('button', { name: 'Войти' }).click()
  await status.getByLabel('Email').fill(CLIENT)
  await status.getByLabel('Пароль').fill(PASSWORD)
  await status.getByRole('button', { name: 'Войти' }).click()
  await expect(status.getByText('Неверный email или пароль')).toBeVisible()
  await otherDevice.close()
})

test('a trainer confirms the deletion with a word', async ({ page }) => {
  await signIn(page, TRAINER)
  await page.goto('/settings?section=account')
  await button(page, 'Удалить аккаунт').click()
  const dialog = page.getByRole('dialog', { name: 'Удалить аккаунт' })
  const submit = dialog.getByRole('button', { name: 'Удалить аккаунт' })
  await dialog.getByLabel('Пароль', { exact: true }).fill(PASSWORD)
  // The password is already filled in, which leaves the lower-case word as the reason for the
  // disabled button: the word is compared with its case.
  await dialog.getByLabel('Введите УДАЛИТЬ').fill('удалить')
  await expect(submit).toBeDisabled()
  await dialog.getByLabel('Введите УДАЛИТЬ').fill('УДАЛИТЬ')
  await submit.click()
  await expect(page.getByText('Доступ к аккаунту закрыт')).toBeVisible()
  await page.getByRole('link', { name: 'Проверить статус' }).click()
  await expect(page.getByRole('heading', { level: 2 })).toBeVisible()
})

test('a client changes the photo, goes on meanwhile, removes it and signs out', async ({
  page,
  request,
}) => {
  await signIn(page, CLIENT)
  await page.goto('/c/profile')
  await expect(page.getByText('Марина Соболева')).toBeVisible()
  const photo = page.getByRole('img', { name: 'Аватар' })
  const seeded = await photo.getAttribute('src')

  // Name and type still claim a PNG while the content is plain text, so the refusal has to come
  // from looking at the bytes. The empty list below shows that not even an upload grant was
  // requested.
  await choose(page, 'Изменить фото профиля', { ...PHOTO, buffer: Buffer.from('text') })
  await expect(page.getByText('Поддерживаются только изображения JPEG, PNG и WebP')).toBeVisible()
  expect(await (await request.get('/_control/requests?path=*/upload-grant')).json()).toEqual([])

  // The delay of 1.5 seconds keeps the upload running while the test moves to another page, where
  // the message about the new photo must still appear.
  await addFault(request, { method: 'POST', path: '/_storage/*', delayMs: 1500 })
  await choose(page, 'Изменить фото профиля', HUGE_PHOTO)
  const tabs = page.getByRole('navigation', { name: 'Основная навигация' })
  await tabs.getByRole('link', { name: 'Главная' }).click()
  await expect(heading(page, /Анна/)).toBeVisible()
  await expect(page.getByText('Фото обновлено')).toBeVisible()
  await tabs.getByRole('link', { name: 'Профиль' }).click()
  await expect(photo).not.toHaveAttribute('src', seeded ?? '')
  await button(page, 'Удалить фото профиля').click()
  await expect(page.getByText('Фото удалено')).toBeVisible()
  await expect(photo).toBeHidden()

  await button(page, 'Выйти').click()
  await expect(page).toHaveURL(/\/welcome/)
  await button(page, 'Войти').click()
  await expect(page.getByLabel('Пароль')).toBeVisible()
})

test('a message to support is given up only on purpose', async ({ page }) => {
  await signIn(page, CLIENT)
  await page.goto('/c/profile')
  const question = page.getByRole('alertdialog', { name: 'Закрыть без сохранения?' })
  // Locators are resolved anew at each use, so this one serves the complaint and the letter to
  // support in turn. It needs exactly one text field on the page each time.
  const message = page.getByRole('textbox')

  await button(page, 'Пожаловаться').click()
  await message.fill('Тренер пишет по ночам')
  await page.getByRole('link', { name: 'Контакты поддержки' }).click()
  await question.getByRole('button', { name: 'Вернуться' }).click()
  await expect(message).toHaveValue('Тренер пишет по ночам')
  await page.getByRole('link', { name: 'Контакты поддержки' }).click()
  await question.getByRole('button', { name: 'Закрыть' }).click()

  await button(page, 'Написать в поддержку').click()
  await message.fill('Не приходят письма')
  // Leaving by the back button has to raise the same question as leaving by a link did above.
  await page.goBack()
  await question.getByRole('button', { name: 'Вернуться' }).click()
  await expect(message).toHaveValue('Не приходят письма')
  await button(page, 'Отправить обращение').click()
  await expect(page.getByText('Обращение принято поддержкой')).toBeVisible()
  await page.getByRole('link', { name: 'В профиль' }).click()
  await expect(heading(page, 'Профиль')).toBeVisible()
})

test('a letter with a screenshot outlives a failure of the storage', async ({ page, request }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  await signIn(page, TRAINER)
  await button(page, 'Обратная связь').click()
  const message = page.getByLabel('Сообщение')
  // The spaces at both ends matter: the draft has to keep them through the failure and the change
  // of layout, while the letter that is finally sent has them trimmed.
  await message.fill(' Не хватает печати программы ')
  await choose(page, 'Прикрепить файл', PHOTO)
  // With times: 1 the fault is used up by the first upload, so the second attempt below goes
  // through without clearing it.
  await addFault(request, { method: 'POST', path: '/_storage/*', status: 403, times: 1 })
  await button(page, 'Отправить').click()
  await expect(page.getByText('Не удалось отправить. Попробуйте позже.')).toBeVisible()
  await expect(message).toHaveValue(' Не хватает печати программы ')

  await page.setViewportSize({ width: 800, height: 1280 }) // a tablet in portrait orientation
  await expect(message).toHaveValue(' Не хватает печати программы ')
  await button(page, 'Отмена').click()
  await page.setViewportSize({ width: 1280, height: 800 })
  await button(page, 'Развернуть').click()
  await button(page, 'Обратная связь').click()
  // The file was chosen before the failure, the resizing and the cancelling, and is not chosen
  // again, so the draft must have kept it.
  await expect(page.getByText('photo.png')).toBeVisible()
  await button(page, 'Отправить').click()
  await expect(page.getByText('Спасибо за обратную связь!')).toBeVisible()
  await expect(message).toBeHidden()
  // Takes the first request listed for this path. Had the failed attempt already sent the letter
  // without its screenshot, the key expected below would be missing.
  const [letter] = await (await request.get('/_control/requests?path=/api/v1.0/feedback')).json()
  expect(letter).toMatchObject({
    status: 204,
    body: {
      subject: null,
      message: 'Не хватает печати программы',
      screenshotKey: expect.stringMatching(/^image\//),
    },
  })
})
