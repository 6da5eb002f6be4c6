/*
 * Follows a session in the shell from sign-in to sign-out, through a closed sign-in window, a
 * launch without a network, a registration, a lost token answer and an invitation. The sign-in
 * form lives in a second window: SignInWindow.open takes the click that brings it up, the test
 * fills it in or closes it, and leadBack returns to the application. Whether a session is kept is
 * read from the shell's secure storage, which holds one entry while signed in and none after
 * signing out.
 */
import { expect, SHELLS, test } from './support/shell'
import { SignInWindow, signInToShell } from './support/shellSignIn'

const NEW_PASSWORD = 'Palvano-demo-1'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('people stay signed in until they sign out, also without a network', async ({
      page,
      shell,
      request,
      context,
      browser,
    }) => {
      const fixtures = { page, shell, request, browser }
      const welcome = page.getByRole('heading', { name: 'Войти в Palvano' })
      const home = page.getByRole('navigation').getByRole('link', { name: 'Главная' })
      await shell.launch()
      // Closing the window must count as a change of mind: the button works again and no failure
      // is shown.
      const window = await SignInWindow.open(fixtures, () =>
        page.getByRole('button', { name: 'Войти' }).click(),
      )
      await window.close()
      await expect(page.getByRole('button', { name: 'Войти' })).toBeEnabled()
      await expect(page.getByText('Сервис входа не ответил')).toBeHidden()
      const path = '*/client-operational-events'
      const reports = await request.get('/_control/requests', { params: { path } })
      // The comparison works in both directions: on the iPhone the closed window has to be
      // reported as CANCELLED, and on Android no such report may exist.
      expect((await reports.text()).includes('"code":"CANCELLED"')).toBe(platform === 'iphone')

      await signInToShell(fixtures, 'client@palvano.test')
      await expect(home).toBeVisible()
      expect(shell.secureStorage.size).toBe(1)
      // Puts both web storages into one text, so a token under whatever key would be found.
      const kept = await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }))
      expect(kept).not.toContain('eyJ') // the beginning of every JWT

      await context.setOffline(true)
      // Launched once offline and once online again, because a failed attempt to reach the network
      // must not cost the kept session either time.
      await shell.launch()
      await expect(home).toBeVisible()
      await context.setOffline(false)
      await shell.launch()
      await expect(home).toBeVisible()

      await page.getByRole('button', { name: 'Выйти из аккаунта' }).click()
      await expect(welcome).toBeVisible()
      expect(shell.secureStorage.size).toBe(0)

      // A different person signs in on the same phone, and the trainer's pages must open with
      // nothing left of the client.
      await signInToShell(fixtures, 'trainer@palvano.test')
      await expect(page.getByRole('link', { name: 'Клиенты' }).first()).toBeVisible()
      await page.getByRole('link', { name: 'Клиенты' }).first().click()
      await expect(page.getByRole('heading', { level: 1, name: 'Клиенты' })).toBeVisible()
    })

    test('somebody new registers and is a trainer at once', async ({
      page,
      shell,
      request,
      browser,
    }) => {
      await shell.launch()
      const window = await SignInWindow.open({ page, shell, request, browser }, () =>
        page.getByRole('button', { name: 'Зарегистрироваться' }).click(),
      )
      await window.page.getByLabel('Имя').fill('Ольга')
      await window.page.getByLabel('Фамилия').fill('Крылова')
      await window.page.getByLabel('Email').fill('olga.krylova@palvano.test')
      await window.page.getByLabel('Пароль').fill(NEW_PASSWORD)
      await window.page.getByRole('button', { name: 'Зарегистрироваться' }).click()
      await window.leadBack()
      await expect(page.getByRole('dialog')).toBeVisible()
      expect(shell.secureStorage.size).toBe(1)
    })
  })
}

test('an answer that was lost while the session was renewed costs nobody the day', async ({
  page,
  shell,
  request,
  browser,
  signIn,
}) => {
  const email = 'client@palvano.test'
  // Gives this account short-lived tokens, so that the session needs renewing within the test.
  await request.post(`/_control/accounts/${email}`, { data: { tokenSeconds: 63 } })
  await shell.keepSignedIn(await signIn('client'))
  // One token answer is dropped, and only one. It is set after signIn so that the loss can't be
  // spent there, and the sign-in at the end goes through.
  const fault = { method: 'POST', path: '/realms/*/token', drop: 'after', times: 1 }
  await request.post('/_control/faults', { data: fault })
  await shell.launch()
  const notice = page.getByText('Войдите снова, чтобы отправить записи')
  // Waits up to a minute, since the notice appears only after a renewal has been tried and its
  // answer lost.
  await expect(notice).toBeVisible({ timeout: 60_000 })
  // The training opens although the session could not be renewed, and the notice is still there on
  // coming back.
  await page.getByRole('button', { name: 'Начать тренировку' }).click()
  await expect(page.getByRole('article').first()).toBeVisible()
  await page.goBack()
  await expect(notice).toBeVisible()

  await signInToShell({ page, shell, request, browser }, email)
  await expect(notice).toBeHidden()
  await expect(page.getByRole('button', { name: 'Начать тренировку' })).toBeVisible()
})

test('an invited client signs up and comes in without leaving the application', async ({
  page,
  shell,
  request,
  browser,
}) => {
  const fixtures = { page, shell, request, browser }
  const email = 'polina@mail.test'
  await shell.launch()
  await page.goto('/invite/polina')
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Телефон').fill('+7 921 555-30-18')
  await page.getByLabel('Пароль *', { exact: true }).fill(NEW_PASSWORD)
  await page.getByLabel('Повторите пароль').fill(NEW_PASSWORD)
  await page.getByRole('checkbox', { name: /персональных данных/ }).click()
  const words = page.getByText('Я даю согласие на обработку данных о здоровье')
  await words.click({ position: { x: 30, y: 8 } }) // away from the links in the text
  // The account already exists when this window is closed, so the page must offer a plain sign-in
  // next instead of a second registration.
  const closed = await SignInWindow.open(fixtures, () =>
    page.getByRole('button', { name: 'Создать аккаунт' }).click(),
  )
  await closed.close()
  const window = await SignInWindow.open(fixtures, () =>
    page.getByRole('button', { name: 'Войти в личный кабинет' }).click(),
  )
  // The address typed into the invitation is carried over to the new window, and only the password
  // is entered again.
  await expect(window.page.getByLabel('Email')).toHaveValue(email)
  await window.page.getByLabel('Пароль').fill(NEW_PASSWORD)
  await window.page.getByRole('button', { name: 'Войти' }).click()
  await window.leadBack()
  await expect(page.getByRole('main')).toContainText('Полина')
})
