/*
 * Walks through a trainer's settings: profile, password, consents, Telegram and the deletion of
 * the account. Each test signs in, disturbs certain requests through `/_control/faults`, and
 * checks that the page ends up showing what the service really holds. With `drop: 'after'` a
 * change takes effect though its answer is lost, while `status` answers with an error. Faults with
 * `times: 1` wear off by themselves; the others last until a DELETE on the same address, so a step
 * that should succeed has to come after it.
 */
import type { Locator, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { choosePhonePhoto } from './support/phonePhoto'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/**
 * Without `exact`, Playwright accepts a part of the name in any case, and several matches would
 * make a click fail.
 */
const button = (page: Page | Locator, name: string) =>
  page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })

/**
 * An empty `path` hits the profile request `/api/v1.0/trainers/me` itself, `/password` the address
 * below it. `answer` is spread last, so its keys would win over `path`.
 */
const fault = (page: Page, path: string, answer: object) =>
  page.request.post('/_control/faults', {
    data: { path: `/api/v1.0/trainers/me${path}`, ...answer },
  })
test('a trainer’s name and picture stay theirs, whatever becomes of the answers', async ({
  page,
  isMobile,
}) => {
  test.skip(isMobile, 'the sidebar shows both')
  await signIn(page, TRAINER)
  // Without `times` the fault outlasts any repetition by the page, so the error message is sure to
  // have its cause until the DELETE.
  await fault(page, '', { method: 'GET', status: 500 })
  await page.goto('/settings')
  await expect(page.getByText('Не удалось загрузить профиль')).toBeVisible()
  await page.request.delete('/_control/faults')
  await button(page, 'Повторить').click()
  await expect(page.getByText('Нет изменений')).toBeVisible()

  // A name typed while the first one is being saved is kept, and saved next.
  await fault(page, '/profile', { method: 'PUT', delayMs: 1000, drop: 'after', times: 1 })
  await field(page, 'Имя').fill('Мария')
  await page.keyboard.press('Enter')
  // A disabled button shows that the first save is under way. The surname has to be typed within
  // its delay of one second.
  await expect(button(page, 'Сохранить')).toBeDisabled()
  await field(page, 'Фамилия').fill('Соболь')
  await expect(page.getByText('Профиль обновлён')).toBeVisible()
  const sidebar = page.getByRole('link', { name: 'Аватар' })
  // The sidebar shows what was saved, the new first name with the old surname, while the form
  // keeps the surname typed since.
  await expect(sidebar).toContainText('Мария Соболева')
  await expect(field(page, 'Фамилия')).toHaveValue('Соболь')

  // Changing sections within the settings must keep the unsaved surname without a question;
  // leaving them by a link brings up the question that is answered below.
  await button(page, 'Внешний вид').click()
  await button(page, 'Тёмная').click()
  await button(page, 'Профиль').click()
  await expect(field(page, 'Фамилия')).toHaveValue('Соболь')
  await page.getByRole('link', { name: 'Клиенты' }).first().click()
  await button(page, 'Продолжить редактирование').click()
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Нет изменений')).toBeVisible()

  // With the profile request failing, the reloaded sidebar can't get the name from a fresh answer.
  await fault(page, '', { method: 'GET', status: 500 })
  await page.reload()
  await expect(sidebar).toContainText('Мария Соболь') // although the token has the old name
  await page.request.delete('/_control/faults')
  await button(page, 'Повторить').click()

  const picture = page.getByRole('button', { name: 'Изменить аватар' }).locator('img')
  const former = (await picture.getAttribute('src')) ?? ''
  await choosePhonePhoto(page, button(page, 'Изменить аватар'))
  await expect(page.getByText('Аватар обновлён')).toBeVisible()
  // This waits until the new picture is in place. The next expectation reads `src` just once, so
  // in the other order it could compare the sidebar with the former picture.
  await expect(picture).not.toHaveAttribute('src', former)
  await expect(sidebar.locator('img')).toHaveAttribute(
    'src',
    (await picture.getAttribute('src')) ?? '',
  )
  await button(page, 'Удалить аватар').click()
  await expect(button(page, 'Удалить аватар')).toBeHidden()
  await expect(picture).toHaveAttribute('src', /logo/)
})

test('a password whose answer was lost may hold already, and nothing typed is kept', async ({
  page,
  isMobile,
}) => {
  test.skip(!isMobile, 'the dialog is a sheet there')
  await signIn(page, TRAINER)
  await page.goto('/settings')
  // Works by keyboard alone, and so checks the initial focus and the tab order too. Two passwords
  // take the focus from field 1 over its button to field 2, and over that button to field 3.
  const type = async (...passwords: string[]) => {
    await expect(field(page, 'Текущий пароль')).toBeFocused()
    for (const password of passwords) {
      await page.keyboard.type(password)
      await page.keyboard.press('Tab') // to the button that shows the password
      await page.keyboard.press('Tab')
    }
  }
  await button(page, 'Изменить пароль').click()
  // The new password has 7 characters, one short of the minimum of 8.
  await type('palvano-demo', 'новый-п')
  await expect(page.getByText('Минимум 8 символов')).toBeVisible()
  await button(page, 'Отмена').click()
  await button(page, 'Изменить пароль').click()
  await expect(field(page, 'Текущий пароль')).toHaveValue('')

  await fault(page, '/password', { drop: 'after', times: 1 })
  await type('palvano-demo', 'новый-пароль', 'новый-пароль')
  // The profile form behind the dialog has a button of the same name; the last one belongs to the
  // dialog.
  await button(page, 'Сохранить').last().click()
  await expect(page.getByRole('alert')).toContainText('Возможно, новый пароль уже действует')
  // The service has changed the password already, so the current one typed here is wrong by now.
  // The message must keep the hint about the lost answer, or the trainer couldn't tell why.
  await button(page, 'Сохранить').last().click()
  await expect(page.getByRole('alert')).toContainText('Текущий пароль указан неверно. Возможно')
  // The two fields for the new password are still filled, so the service is asked to change it to
  // the same one.
  await field(page, 'Текущий пароль').fill('новый-пароль')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Пароль успешно изменён')).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
})

/** Storage keys with figures of the trainer's own training, whether typed or from the service. */
const findOwnFigures = (page: Page): Promise<string[]> =>
  page.evaluate(async () => {
    // Listeners can be added after the call, since IndexedDB delivers its events in a later task.
    const open = indexedDB.open('keyval-store')
    await new Promise((resolve) => open.addEventListener('success', resolve))
    const store = open.result.transaction('keyval').objectStore('keyval')
    // Both requests belong to one transaction and finish in order, so the success of `values`
    // means that `keys` is ready as well. Both lists are sorted by key, which lets an index pair
    // them.
    const [keys, values] = [store.getAllKeys(), store.getAll()]
    await new Promise((resolve) => values.addEventListener('success', resolve))
    // An open connection could hold up a deletion or upgrade of the database by the application.
    open.result.close()
    const answers = keys.result.map((key, index) => [String(key), String(values.result[index])])
    // A key counts with `:self:` in it, or with `"self-training","` unless `program` follows. The
    // value must also hold a weight that begins with a digit: `"weight":51` and `"weight":"51"`
    // match, `"weight":null` and `"weight":""` don't.
    return [...Object.entries(localStorage), ...answers]
      .filter(
        ([key, value]) =>
          /:self:|"self-training","(?!program)/.test(key) && /"weight":"?\d/.test(value),
      )
      .map(([key]) => key)
  })

test('with the consent to health data goes all that it was for', async ({ page, isMobile }) => {
  test.skip(!isMobile, 'the phone is where people train')
  await signIn(page, TRAINER)
  await page.goto('/self-training/progress')
  await expect(page.getByRole('img', { name: /^График веса/ })).toBeVisible()
  await page.goto('/self-training')
  await page.getByRole('button', { name: /^Толкай/ }).click()
  await page.getByLabel('Подход 1, вес, кг').first().fill('51')
  // Both kinds of figures must be there first, the typed and the fetched ones; otherwise the empty
  // list after the withdrawal would prove nothing.
  await expect.poll(() => findOwnFigures(page)).toContainEqual(expect.stringContaining(':self:'))
  await expect.poll(() => findOwnFigures(page)).toContainEqual(expect.stringContaining('weights'))

  // Opened before the withdrawal, and never reloaded: this tab has to learn of the withdrawal and
  // of the new consent by itself.
  const otherTab = await page.context().newPage()
  await otherTab.goto('/self-training/progress')
  await expect(otherTab.getByRole('img', { name: /^График веса/ })).toBeVisible()

  await page.goto('/settings?section=consents')
  const health = page.getByRole('listitem').filter({ hasText: 'здоровье' })
  await fault(page, '/consents/revoke', { drop: 'after', times: 1 })
  await health.getByRole('button', { name: 'Отозвать' }).click()
  const question = page.getByRole('alertdialog')
  await expect(question).toContainText('ваш дневник питания и план питания будут удалены')
  await question.getByRole('button', { name: 'Отозвать согласие' }).click()
  await expect(page.getByText('Согласие отозвано')).toBeVisible()
  await expect(health).toContainText('Не дано')
  // Read once, without polling: when the page says that the consent isn't given, the figures must
  // be gone already.
  expect(await findOwnFigures(page)).toEqual([])

  // No health data are stored before the consent is given again.
  const findConsent = (tab: Page) =>
    tab.getByRole('dialog', { name: 'Согласие на обработку данных о здоровье' })
  const consent = findConsent(page)
  await expect(findConsent(otherTab)).toBeVisible()
  await expect(otherTab.getByLabel(/^График веса/)).toBeHidden()
  await page.goto('/self-training/nutrition')
  await button(consent, 'Не сейчас').click()
  await expect(page).toHaveURL('/')
  await page.goto('/self-training/nutrition')
  await button(consent, 'Даю согласие').click()
  await expect(consent).toBeHidden()
  await expect(findConsent(otherTab)).toBeHidden()
  // Giving the consent again must not bring the former plan or weights back.
  await expect(page.getByText('План питания не задан')).toBeVisible()
  await page.goto('/self-training/progress')
  await expect(page.getByRole('button', { name: 'Записать' })).toBeVisible()
  await expect(page.getByRole('img', { name: /^График веса/ })).toBeHidden()
})

test('a trainer’s Telegram counts as connected exactly when the service says so', async ({
  page,
  isMobile,
}) => {
  test.skip(isMobile, 'clients connect theirs on phones')
  const connect = button(page, 'Подключить Telegram')
  const connected = page.getByText('Подключён', { exact: true })
  await signIn(page, TRAINER)
  await fault(page, '/telegram/status', { status: 500, times: 1 })
  await page.goto('/settings?section=telegram')
  await expect(page.getByText('Не удалось узнать, подключён ли Telegram')).toBeVisible()
  // While the status is unknown, the page mustn't offer to connect what may be connected already.
  await expect(connect).toBeHidden()
  await button(page, 'Повторить').click()
  await expect(connected).toBeVisible()
  await expect(page.getByText('Новый клиент присоединился')).toBeVisible()

  await fault(page, '/telegram/disconnect', { drop: 'after', times: 1 })
  await button(page, 'Отключить').click()
  await expect(connect).toBeVisible()
  await expect(page.getByText('Не удалось отключить Telegram')).toBeHidden()

  /** Opens the bot's link, and leaves the section, which would otherwise poll for the connection. */
  async function visitBot(): Promise<void> {
    // The wait starts before the click, or the popup could open unnoticed. Awaiting the same
    // promise twice gives the same page.
    const messenger = page.waitForEvent('popup')
    await connect.click()
    await (await messenger).waitForLoadState()
    await (await messenger).close()
    await button(page, 'Профиль').click()
    await button(page, 'Telegram-бот').click()
  }
  const path = '/api/v1.0/telegram-bot/*'
  // The first visit meets this single error, so the bot isn't started and the trainer stays
  // unconnected; the second visit gets through. `fault` can't be used, as the address lies outside
  // `/trainers/me`.
  await page.request.post('/_control/faults', { data: { path, status: 503, times: 1 } })
  await visitBot() // without starting the bot
  await expect(connect).toBeVisible()
  await expect(connected).toBeHidden()
  await visitBot()
  await expect(connected).toBeVisible()
})

test('who wants to delete the account finds the section, though the service stumbled', async ({
  page,
  isMobile,
}) => {
  test.skip(isMobile, 'the sections are in a list there')
  await signIn(page, TRAINER)
  // One failed answer about availability mustn't hide the section for good.
  await page.request.post('/_control/faults', {
    data: { path: '*/account-deletions/availability', status: 500, times: 1 },
  })
  await page.goto('/settings')
  await expect(button(page, 'Аккаунт')).toBeVisible()
})
