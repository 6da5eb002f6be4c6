/*
 * Drives a client's workout page in a browser while the press exercise is swapped for one of the
 * client's own choice, and checks that the swap is recorded once or refused cleanly. Faults posted
 * to the `/_control` endpoints lose, delay or fail the submission or the lookup of its outcome.
 * They have to be in place before the click that submits. Afterwards each test compares what the
 * page shows with the stored results, and where sending matters, with the log of submissions.
 */
import { expect, type APIRequestContext, type Page } from '@playwright/test'

import type { AssignedProgram } from '@/domain/program'

import { readBody } from './support/answers'
import { test } from './support/signedIn'
import {
  BENCH,
  exercise,
  press,
  PRESS,
  readIds,
  readResults,
  startWorkout,
} from './support/workout'

const ARNOLD = 'Жим Арнольда'
const SUBMIT = '/api/v1.0/my/workout-results/ad-hoc-substitution'
/**
 * The trailing `*` covers the operation id, so a fault on this path hits the lookup of whichever
 * submission the page made.
 */
const STATUS = '/api/v1.0/my/workout-results/operations/*'
const UNCLEAR = 'Результат уточняется. Повторная отправка заблокирована.'

/**
 * Only chooses the substitute: nothing is submitted until "Выполнено" or "Завершить" is pressed.
 * That is why the tests can still set their submission fault after this call.
 */
async function replacePress(page: Page): Promise<void> {
  await press(page, PRESS, 'Выбрать другое упражнение')
  await page.getByPlaceholder('Найти упражнение...').fill(ARNOLD)
  // The pattern is anchored at the start but open at the end, so the button may carry more text
  // after the exercise name.
  await page.getByRole('button', { name: new RegExp(`^${ARNOLD}`) }).click()
  await page.getByText('Занято', { exact: true }).click()
  await page.getByRole('button', { name: 'Выбрать на эту тренировку' }).click()
  await expect(exercise(page, ARNOLD)).toBeVisible()
}

const fail = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

/**
 * Returns whole request bodies, not just their number, so that a repeated submission can be
 * compared with the first one.
 */
async function readSubmissions(request: APIRequestContext): Promise<{ operationId: string }[]> {
  const answer = await request.get(`/_control/requests?path=${SUBMIT}`)
  const requests: { body: { operationId: string } }[] = await answer.json()
  return requests.map(({ body }) => body)
}

/**
 * Matching against an array also fixes its length: a second recorded result would fail the check
 * just as a missing one would.
 */
const recorded = [{ substitutionOrigin: 'ClientAdHoc', substitutionReason: 'Занято' }]

test('a free substitution whose answer is lost is recorded once, also after a reload', async ({
  page,
  request,
  signIn,
}) => {
  await startWorkout(page)
  await replacePress(page)
  // The submission gets through, but its answer is lost. With the status lookup failing as well,
  // the page has no way to learn the outcome and must stay in the unclear state.
  await fail(request, { method: 'POST', path: SUBMIT, drop: 'after', times: 1 })
  await fail(request, { path: STATUS, status: 500 })
  await press(page, ARNOLD, 'Выполнено')
  await expect(exercise(page, ARNOLD)).toContainText(UNCLEAR)
  // The unclear state has to outlive the page's memory, otherwise a reload would offer the
  // exercise for sending again.
  await page.reload()
  await expect(exercise(page, ARNOLD)).toContainText(UNCLEAR)
  await page.getByRole('button', { name: 'Завершить' }).click()
  await expect(page.getByText('Дождитесь уточнения результата замены')).toBeVisible()

  // From here the page must settle the matter by itself, since nothing is clicked any more. The
  // long timeout leaves room for its next status lookup, and the vanished text boxes show that the
  // exercise now counts as done.
  await request.delete('/_control/faults')
  await expect(exercise(page, ARNOLD).getByRole('textbox')).toHaveCount(0, { timeout: 20_000 })
  await expect(exercise(page, ARNOLD)).not.toContainText(UNCLEAR)
  expect(await readSubmissions(request)).toHaveLength(1)
  expect(await readResults(page, await signIn('client'))).toMatchObject(recorded)
})

test('one that never arrived is sent again as the same, and can be taken back', async ({
  page,
  request,
  signIn,
}) => {
  const client = await signIn('client')
  await startWorkout(page)
  await replacePress(page)
  // Here the request is logged but does not reach the service, so the lookup finds no record and
  // the page may offer to send again.
  await fail(request, { method: 'POST', path: SUBMIT, drop: 'before', times: 1 })
  await press(page, ARNOLD, 'Выполнено')
  await expect(page.getByText('Запись не найдена. Данные сохранены')).toBeVisible()
  await page.reload()
  await press(page, ARNOLD, 'Выполнено')
  await expect(page.getByText('Замена записана')).toBeVisible()
  const [first, second, ...others] = await readSubmissions(request)
  // The bodies must be equal including `operationId`, although a reload lies between them. A new
  // id would make the retry a different operation. The empty rest proves that there were exactly
  // two submissions.
  expect(second).toEqual(first)
  expect(others).toEqual([])
  expect(await readResults(page, client)).toMatchObject(recorded)

  await press(page, ARNOLD, 'Изменить')
  // By keyboard: a click so soon in the place of the last one counts as the second half of a double click.
  await exercise(page, ARNOLD)
    .getByRole('button', { name: 'Удалить результат и выбрать другое упражнение' })
    .press('Enter')
  await page.getByRole('button', { name: 'Удалить результат', exact: true }).click()
  // After the deletion the original exercise is back with its input fields, so the substitute is
  // gone as well as its result.
  await expect(exercise(page, PRESS).getByRole('textbox')).not.toHaveCount(0)
  expect(await readResults(page, client)).toEqual([])
})

test('the finish waits for one that is on its way', async ({ page, request, signIn }) => {
  await startWorkout(page)
  await replacePress(page)
  // The delay keeps the submission open while the finish is pressed. The finish must wait for that
  // answer and not submit the same substitution a second time.
  await fail(request, { method: 'POST', path: SUBMIT, delayMs: 2000 })
  await press(page, ARNOLD, 'Выполнено')
  await page.getByRole('button', { name: 'Завершить' }).click()
  await expect(page.getByRole('heading', { name: 'Тренировка завершена!' })).toBeVisible()
  expect(await readSubmissions(request)).toHaveLength(1)
  expect(await readResults(page, await signIn('client'))).toMatchObject(recorded)
})

test('the finish records what was chosen, but not what the trainer has forbidden since', async ({
  page,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  await startWorkout(page)
  await replacePress(page)
  const { programId } = readIds(page)
  const path = `programs/${programId}`
  const allow = async (allowClientAdHocSubstitutions: boolean) => {
    // The version is read afresh on each call, because a successful change of the policy raises it
    // and the next change must send the new number.
    const { concurrencyVersion } = await readBody<AssignedProgram>(trainer.get(path))
    const policy = { allowClientAdHocSubstitutions, concurrencyVersion }
    await trainer.put(`${path}/client-substitution-policy`, policy)
  }
  await allow(false)
  // Brings another exercise into view first, because the refused finish is expected to lead back
  // to the press.
  await exercise(page, BENCH).getByRole('heading').scrollIntoViewIfNeeded()
  await page.getByRole('button', { name: 'Завершить' }).click()
  await expect(page.getByText('Тренер изменил настройку программы.')).toBeVisible()
  // The forbidden choice is dropped: the heading shows the original exercise again. That is why
  // the substitute has to be chosen anew after the permission returns.
  await expect(exercise(page, PRESS).getByRole('heading', { name: PRESS })).toBeInViewport()
  await allow(true)
  await page.reload()
  await replacePress(page)
  // "Выполнено" was not pressed for the substitute, so the finish itself has to submit it.
  await page.getByRole('button', { name: 'Завершить' }).click()
  await expect(page.getByRole('heading', { name: 'Тренировка завершена!' })).toBeVisible()
  expect(await readResults(page, await signIn('client'))).toMatchObject(recorded)
})
