/*
 * Follows films from the phone to the service while the application is closed, offline or signed
 * out, and checks the film that plays at the start of the iPhone application. `PhoneFilms` stands
 * between the shell and the service: a test waits with `expectOnTheirWay` until uploads have
 * begun, then decides with `end` how they finish. That order matters, as there is nothing to end
 * before an upload begins. `expectNothingLeft` closes both upload tests.
 */
import { findClient, readBody } from './support/answers'
import { PhoneFilms } from './support/phoneFilms'
import { Session } from './support/session'
import { expect, SHELLS, test } from './support/shell'
import { signInToShell } from './support/shellSignIn'
import { BENCH, beginToday, CLIENT, exercise, press, readResults, ROW } from './support/workout'

for (const platform of SHELLS) {
  test.describe(platform, () => {
    test.use({ platform })

    test('films of a workout arrive, from the pocket and from the basement', async ({
      browser,
      page,
      shell,
      request,
    }) => {
      const client = await Session.start(request, CLIENT)
      const films = new PhoneFilms(shell, request)
      const filmSet = async (name: string) => {
        await press(page, name, 'Видео')
        await press(page, name, '2')
        await page.getByRole('button', { name: 'Записать', exact: true }).click()
      }
      await shell.launch()
      await signInToShell({ browser, page, shell, request }, CLIENT)
      await beginToday(page)
      await filmSet(BENCH)
      await films.expectOnTheirWay(1)
      await expect(exercise(page, BENCH).getByRole('progressbar')).toBeVisible()
      // Here `true` goes with the ends that come while the application is closed or signed out, so
      // it has to find the result out later.
      await films.end('completed', true)
      await page.goto(page.url()) // the system has closed the application
      await expect(exercise(page, BENCH)).toContainText('Подход 2')
      await expect(exercise(page, BENCH)).toContainText('Загружено')
      await press(page, BENCH, 'Выполнено')

      // Offline before the filming, so this upload can't begin. The exercise must still be
      // completable, and the film has to set off by itself once the connection is back.
      await page.context().setOffline(true)
      await filmSet(ROW)
      await expect(exercise(page, ROW)).toContainText('Повторить')
      await press(page, ROW, 'Выполнено')
      await expect(exercise(page, ROW)).toContainText('В очереди')
      await page.context().setOffline(false)
      await films.expectOnTheirWay(1)
      await expect(exercise(page, ROW)).toContainText('Видео в очереди')
      await films.end('completed')
      await expect(exercise(page, ROW)).toContainText('Видео · 1')
      // Both exercises must carry a film on set 2. `toMatchObject` compares the lengths of arrays
      // too, so a third result or a second attachment would fail.
      const film = { attachments: [{ setNumber: 2 }] }
      await expect.poll(() => readResults(page, client)).toMatchObject([film, film])
      await films.expectNothingLeft()
    })
  })
}

test.describe('on an iPhone', () => {
  test.use({ platform: 'iphone' })

  test('the film at the start plays over the first page, and leaves it', async ({
    page,
    shell,
  }) => {
    // Listens before the launch, or the response could be over by then.
    const loading = page.waitForResponse(/\.mp4$/)
    await shell.launch()
    expect((await loading).ok()).toBe(true)
    await expect(page.locator('video')).toHaveCount(0)
    // A trial click makes all the checks of a real one without clicking, so it fails if something
    // still covers the button.
    await page.getByRole('button', { name: 'Войти' }).click({ trial: true })
  })

  test('films of a check-in wait for whoever took them', async ({
    page,
    shell,
    signIn,
    request,
  }) => {
    const trainer = await signIn('trainer')
    const fields = [{ label: 'Присед сбоку', typeId: 6, order: 1, required: true }]
    const form = { name: 'Техника', fields, measurementPointIds: [] }
    const templateId = await readBody<string>(trainer.post('check-in-templates', form))
    const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
    // An immediate first check-in gives the client one to open below without waiting for a date.
    const assignment = { templateId, frequencyId: 1, firstCheckInImmediate: true }
    await trainer.post(`clients/${clientId}/check-in-templates`, assignment)
    const films = new PhoneFilms(shell, request)
    const button = (name: string) => page.getByRole('button', { name, exact: true })
    const open = async () => {
      await page
        .getByRole('button', { name: /^Чек-ин до/ })
        .first()
        .click()
    }

    await shell.keepSignedIn(await signIn('client'))
    await shell.launch()
    await open()
    for (const source of ['Записать', 'Из галереи']) {
      await button('Добавить видео').click()
      await button(source).click()
    }
    // Both uploads must have begun before the client signs out, as they are to end without anybody
    // signed in.
    await films.expectOnTheirWay(2)
    await button('Назад').click()
    await button('Выйти из аккаунта').click()
    await expect(button('Войти')).toBeVisible()
    await films.end('completed', true)
    await films.end('failed', true)

    // The same client signs in again and must find both outcomes: one film uploaded, the other
    // offered for another try.
    await shell.keepSignedIn(await signIn('client'))
    await shell.launch()
    await open()
    await expect(page.getByText('Загружено')).toHaveCount(1)
    await button('Повторить').click()
    await films.expectOnTheirWay(1)
    await films.end('completed')
    await expect(page.getByText('Загружено')).toHaveCount(2)
    await button('Далее').click()
    await button('Отправить').click()
    await expect(page.getByText('Чек-ин отправлен!')).toBeVisible()
    await films.expectNothingLeft()
  })
})
