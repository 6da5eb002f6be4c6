/*
 * Tests scanning of barcodes with a film in place of the camera. Chromium gets the film's path
 * when it is launched, and each test writes the film with shootFilm before it opens the scanner,
 * with a code to be found or without one. A script injected into the page counts the running
 * camera tracks, so the tests can tell whether the camera has really been turned off. The last
 * test goes without the camera permission and types the digits instead.
 */
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import type { Page } from '@playwright/test'

import { findChromium } from '../tools/chromium.mjs'
import { shootFilm } from './support/cameraFilm'
import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

const KNOWN = '2900000000018'
const UNKNOWN = '2900000099999'

/**
 * The path has to be known when the launch arguments below are built, long before the film exists.
 * The process id keeps parallel processes from writing to the same file.
 */
const film = join(tmpdir(), `palvano-camera-${process.pid}.y4m`)
// All tests in one worker, since another one would start a browser and a service of its own.
test.describe.configure({ mode: 'default' })
test.use({
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${film}`],
  },
})

const scanner = (page: Page) => page.getByRole('dialog', { name: 'Сканировать штрих-код' })
/**
 * Finds the section by the heading inside it, so a food is looked for in that meal and not
 * elsewhere on the page.
 */
const meal = (page: Page, name: string) =>
  page.locator('section').filter({ has: page.getByRole('heading', { name, exact: true }) })

/** Makes the page's camera streams accessible to the test. */
const watchCamera = (page: Page) =>
  page.addInitScript(() => {
    const { mediaDevices } = navigator
    // Bound to its object, because getUserMedia fails when called detached from mediaDevices.
    const open = mediaDevices.getUserMedia.bind(mediaDevices)
    const tracks: MediaStreamTrack[] = []
    mediaDevices.getUserMedia = async (wanted) => {
      const stream = await open(wanted)
      // Reached only if the camera was opened; a refusal throws in the line before and adds no
      // track.
      tracks.push(...stream.getTracks())
      return stream
    }
    Object.assign(window, {
      // Tracks stay in the list after they stop, and the count leaves out those that have ended.
      // Opened twice and stopped once, a camera with one track gives 1.
      countCameras: () => tracks.filter(({ readyState }) => readyState === 'live').length,
    })
  })

/**
 * Passed as a string, since the function exists in the page's window and is unknown to TypeScript
 * here. Each page load starts with an empty list.
 */
const countCameras = (page: Page): Promise<number> => page.evaluate('countCameras()')

async function openScanner(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Добавить в перекус' }).click()
  await page.getByRole('button', { name: 'Сканировать штрих-код' }).click()
}

// With force, a film that was never written does not make the cleanup fail.
test.afterAll(() => rm(film, { force: true }))

test.beforeEach(async ({ page }) => {
  // Has to come before signing in, as the script applies to pages loaded after it was added.
  await watchCamera(page)
  await signIn(page, 'client@palvano.test')
  await page.goto('/c/nutrition')
})

test.describe('with a camera', () => {
  test.use({ permissions: ['camera'] })

  test('a package before the camera becomes an entry', async ({ page }) => {
    await shootFilm(film, KNOWN)
    await openScanner(page)
    const picker = page.getByRole('dialog', { name: 'Творог мягкий 5 %' })
    await expect(picker.getByLabel('Количество, г')).toHaveValue('180')
    // Asked once, without polling: by the time the food's dialog is ready the camera must already
    // be off.
    expect(await countCameras(page)).toBe(0)
    await picker.getByRole('button', { name: 'Добавить' }).click()
    await expect(meal(page, 'Перекус').getByText('Творог мягкий 5 %')).toBeVisible()
  })

  test('a lookup that failed is repeated by the next scan of the same code', async ({
    page,
    request,
  }) => {
    await shootFilm(film, KNOWN)
    const fault = { path: `/api/v1.0/my/food/barcode/${KNOWN}`, status: 500, times: 1 }
    await request.post('/_control/faults', { data: fault })
    await openScanner(page)
    await expect(page.getByText('Не удалось проверить штрих-код')).toBeVisible()
    // The same code is still before the camera, so the page must not ignore it as one already
    // seen.
    await page.getByRole('button', { name: 'Сканировать штрих-код' }).click()
    await expect(page.getByRole('dialog', { name: 'Творог мягкий 5 %' })).toBeVisible()
  })

  test('the back button turns the camera off, and what was looked up opens nothing later', async ({
    page,
    request,
  }) => {
    // A film without a code keeps the scanner searching, which leaves time to see the camera
    // running and to go back.
    await shootFilm(film)
    await openScanner(page)
    await expect(page.getByText('Наведите камеру на штрих-код товара')).toBeVisible()
    expect(await countCameras(page)).toBe(1)
    await page.goBack()
    await expect.poll(() => countCameras(page)).toBe(0)

    // The film is changed while the camera is off, and the scanner opened next reads the new one.
    await shootFilm(film, KNOWN)
    const delay = { path: '/api/v1.0/my/food/barcode/*', delayMs: 1500 }
    await request.post('/_control/faults', { data: delay })
    await page.getByRole('button', { name: 'Сканировать штрих-код' }).click()
    await expect(page.getByText('Проверяем штрих-код...')).toBeVisible()
    // Set up before the search is closed, so the delayed answer cannot slip by. Only after it has
    // come does the test open the search again and check that no dialog of the scanned food has
    // appeared.
    const answer = page.waitForResponse(/\/my\/food\/barcode\//)
    await page.getByRole('button', { name: 'Закрыть поиск продуктов' }).click()
    await answer
    await page.getByRole('button', { name: 'Добавить в перекус' }).click()
    await expect(page.getByRole('dialog')).toHaveAccessibleName('Добавить продукт')
  })
})

test('without a camera, typed digits lead to a food of one’s own', async ({ page }) => {
  await shootFilm(film) // a camera without permission
  await openScanner(page)
  await expect(scanner(page).getByRole('alert')).toHaveText(
    'Доступ к камере запрещён. Разрешите доступ в настройках браузера.',
  )
  await page.getByRole('button', { name: 'Ввести цифры вручную' }).click()
  // Typed without naming a field, so the field for the digits must take the focus by itself.
  await page.keyboard.type(UNKNOWN)
  await page.keyboard.press('Enter')

  const form = page.getByRole('dialog', { name: 'Добавить по штрих-коду' })
  await form.getByLabel('Название *').fill('Пастила яблочная')
  await form.getByLabel('Калории').fill('310')
  await form.getByLabel('Порция *').fill('30')
  await form.getByLabel('Угл., г').fill('77')
  await form.getByRole('button', { name: 'В перекус · 30 г' }).click()
  await expect(meal(page, 'Перекус').getByText('Пастила яблочная')).toBeVisible()

  // The same digits that led to an empty form now find the food just created.
  await openScanner(page)
  await page.getByRole('button', { name: 'Ввести цифры вручную' }).click()
  await page.keyboard.type(UNKNOWN)
  await page.keyboard.press('Enter')
  const picker = page.getByRole('dialog', { name: 'Пастила яблочная' })
  await picker.getByRole('button', { name: 'Отмена' }).click()

  await page.getByRole('button', { name: 'Добавить в перекус' }).click()
  await page.getByRole('button', { name: 'Мои', exact: true }).click()
  await page.getByRole('button', { name: 'Удалить продукт Пастила яблочная' }).click()
  await page.getByRole('button', { name: 'Удалить', exact: true }).click()
  await expect(page.getByText('Продукт удалён из ваших продуктов')).toBeVisible()
  await page.getByRole('button', { name: 'Сканировать штрих-код' }).click()
  await page.getByRole('button', { name: 'Ввести цифры вручную' }).click()
  await page.keyboard.type(UNKNOWN)
  await page.keyboard.press('Enter')
  // After the deletion the code is unknown again, and nothing of the old food may fill the form.
  await expect(form.getByLabel('Название *')).toHaveValue('')
})
