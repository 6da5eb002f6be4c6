/*
 * Checks that announcements appear singly, that the answer to one survives an outage, and that
 * they wait for the question about the tour. The first test runs on a simulated clock and compares
 * the completion reports recorded by the service with the buttons pressed. The second holds back
 * the page's claim for news, to fix the order in which two dialogs compete.
 */
import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

interface Report {
  body: { completionKind?: string }
  status: number | null
}

test('news come one at a time, and an outage loses no answer', async ({ page, request }) => {
  const readReports = async (): Promise<(string | undefined)[]> => {
    const path = '/api/v1.0/in-app-announcements/*/complete'
    const reports = await readBody<Report[]>(request.get(`/_control/requests?path=${path}`))
    // Counts a report once the service has answered it with 204. One with status null and one with
    // 204 and "acknowledge" give ["acknowledge"].
    return reports.flatMap(({ body, status }) => (status === 204 ? [body.completionKind] : []))
  }
  // Installed before sign-in, so that the timers the page sets from then on follow this clock.
  await page.clock.install()
  await signIn(page, 'client2@palvano.test')
  const first = page.getByRole('dialog', { name: 'Записывайте подходы даже без связи' })
  await expect(first).toBeVisible()
  await expect(first.getByText('Фото 1 из 2')).toBeVisible()
  await first.getByRole('button', { name: 'Следующее изображение' }).click()
  await first.getByRole('button', { name: 'Открыть изображение на весь экран' }).click()
  await expect(page.getByRole('img', { name: 'Сеть появилась: всё отправлено само' })).toBeVisible()
  await page.keyboard.press('Escape')

  await request.post('/_control/outage', { data: { api: true } })
  await first.getByRole('button', { name: 'Понятно' }).click()
  await expect(first).toBeHidden()
  expect(await readReports()).toEqual([])
  // Reloading while the outage lasts discards whatever the page held in memory, so the answer can
  // arrive later only if the browser has stored it.
  await page.reload()
  await request.post('/_control/outage', { data: { api: false } })

  const second = page.getByRole('dialog', { name: 'Неделя на одном экране' })
  await expect(async () => {
    // Moves the page's clock on by one minute per attempt, so that waits between retries pass at
    // once.
    await page.clock.fastForward('01:00')
    await expect(second).toBeVisible({ timeout: 1000 })
  }).toPass()
  expect(await readReports()).toEqual(['acknowledge'])
  await second.getByRole('button', { name: 'Закрыть' }).click()
  await expect(second).toBeHidden()
  await expect.poll(readReports).toEqual(['acknowledge', 'closeButton'])
})

test('news that come while a new trainer is asked about the tour are told afterwards', async ({
  page,
}) => {
  const question = page.getByRole('alertdialog', { name: 'Добро пожаловать в Palvano!' })
  const CLAIM = '**/in-app-announcements/claim?*'
  await page.route(CLAIM, async (route) => {
    // Holds the claim until the question is visible, so the news cannot come first.
    await question.waitFor()
    await route.continue()
  })
  const claimed = page.waitForResponse(CLAIM)
  await signIn(page, 'trainer2@palvano.test')
  // Waits for the whole body, so the news has arrived before the question is answered.
  await (await claimed).finished()
  await question.getByRole('button', { name: 'Пропустить' }).click()
  await expect(question).toBeHidden()
  const news = page.getByRole('dialog', { name: 'Тренировки записываются без интернета' })
  await expect(news).toBeVisible()
})
