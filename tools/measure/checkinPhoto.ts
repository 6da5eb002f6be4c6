/*
 * Measures the longest task while a client adds a large photo to a check-in. The photo is drawn in
 * the browser and saved in a temporary folder, and the form is filled up to its photo step before
 * the measurement starts. The client must have a pending check-in, whose id is read from the
 * service.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { request, type BrowserContext } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'

import { Session } from '../../journeys/support/session'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

/** A photo of 12 megapixels with noise, as large as a phone's photo of a room. */
async function createPhoto(): Promise<number[]> {
  const canvas = new OffscreenCanvas(3000, 4000)
  const context = canvas.getContext('2d')
  // Scatters 60,000 squares, since JPEG would shrink large even areas to a small file. The
  // remainders spread the squares the same way on each run: place 1 lands at 1919, 729 and place 2
  // at 838, 1458.
  for (let place = 0; place < 60_000; place += 1) {
    if (context) context.fillStyle = `hsl(${place % 360} 60% ${place % 97}%)`
    context?.fillRect((place * 7919) % 3000, (place * 104_729) % 4000, 40, 40)
  }
  const photo = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 })
  // A plain array of numbers passes through the serialization of page.evaluate, and Buffer.from
  // turns it back into bytes.
  return [...new Uint8Array(await photo.arrayBuffer())]
}

/** The context must be signed in as this client. */
export async function measureCheckinPhoto(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  const client = await Session.start(requests, email, origin)
  const checkins: Checkin[] = await (await client.get('my/check-ins')).json()
  await requests.dispose()

  const page = await context.newPage()
  // A file on the disk: from a buffer, Playwright would assemble the photo inside the measured page.
  const folder = await mkdtemp(join(tmpdir(), 'photo-'))
  const photo = join(folder, '1.jpg')
  await writeFile(photo, Buffer.from(await page.evaluate(createPhoto)))
  await page.goto(`${origin}/c/checkin/${checkins.find(({ status }) => status === 'pending')?.id}`)
  await page.getByPlaceholder('Введите вес в кг').fill('62,4')
  const next = page.getByRole('button', { name: 'Далее' })
  await next.click()
  await next.click()
  const value = await findLongTask(page, async () => {
    // The wait starts before the click, since a chooser that opened earlier would be missed.
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Загрузить фото: Спереди' }).click()
    await (await chooser).setFiles(photo)
    await page.getByText('Фото загружено').waitFor()
  })
  await rm(folder, { recursive: true })
  return [{ name: 'choosing a photo of 12 megapixels: long task, ms', value }]
}
