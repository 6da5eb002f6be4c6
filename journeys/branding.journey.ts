/*
 * Takes a trainer's branding through a failed load, wrong input, a slow save and a save whose
 * answer is lost, then looks at the result on the join page. The browser signs in with signInAs,
 * while the signIn fixture opens a separate API session to read what was stored. The colour,
 * greeting and logo entered early on are what the last checks expect, so the steps depend on one
 * another.
 */
import { readFile } from 'node:fs/promises'

import type { Page } from '@playwright/test'

import type { TrainerBranding } from '@/domain/trainer'

import { readBody } from './support/answers'
import { expect } from './support/journey'
import { test } from './support/signedIn'
import { signIn as signInAs } from './support/signIn'

const BRANDING = '/api/v1.0/trainers/me/branding'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })

const cause = (page: Page, fault: object) => page.request.post('/_control/faults', { data: fault })

async function replaceLogo(page: Page, name: string, buffer: Buffer): Promise<void> {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('group', { name: 'Логотип' }).getByText('Заменить').click()
  // The type follows from the name: anything that does not end in .png is offered as a GIF, which
  // the page is to refuse.
  const mimeType = name.endsWith('.png') ? 'image/png' : 'image/gif'
  await (await chooser).setFiles({ name, mimeType, buffer })
}

test('a brand is tried, saved against all odds, and met by a stranger', async ({
  page,
  signIn,
}) => {
  await signInAs(page, 'trainer@palvano.test')
  // Has no limit on its uses, so the test removes the faults itself before it presses the button
  // to retry.
  await cause(page, { method: 'GET', path: BRANDING, status: 500 })
  await page.goto('/settings?section=branding')
  await expect(page.getByText('Не удалось загрузить бренд')).toBeVisible()
  await expect(button(page, 'Сохранить')).toBeHidden()
  await expect(button(page, 'Предпросмотр')).toBeDisabled()
  await page.request.delete('/_control/faults')
  await button(page, 'Повторить').click()

  await field(page, 'Основной цвет').press('ControlOrMeta+a')
  // Five digits are no valid colour. The field must keep both focus and text after Enter, so that
  // the "8" typed later completes #fff6a8.
  await page.keyboard.type('#fff6a')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Введите цвет в виде #c96442')).toBeVisible()
  await expect(field(page, 'Основной цвет')).toBeFocused()
  await page.keyboard.type('8')
  await page.keyboard.press('Tab')
  const welcome = field(page, 'Приветственное сообщение')
  await expect(welcome).toBeFocused()
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.type('Начнём в понедельник!')

  await replaceLogo(page, 'logo.gif', Buffer.from('GIF89a'))
  await expect(page.getByText('Поддерживаются только изображения')).toBeVisible()
  const logo = await readFile('public/brand/palvano-logo-512.png')
  // Three MiB of zeros follow the intact image, and the upload is still expected to succeed.
  const tooLarge = Buffer.concat([logo, Buffer.alloc(3 * 1024 * 1024)])
  await replaceLogo(page, 'logo.png', tooLarge)
  await expect(page.getByText('Логотип загружен')).toBeVisible()

  // Leaves 1.5 seconds in which to type on while the save is under way. The answer must not
  // overwrite the added words or mark them as saved, so the preview still calls itself a draft.
  await cause(page, { method: 'PUT', path: BRANDING, delayMs: 1500, times: 1 })
  await button(page, 'Сохранить').click()
  await welcome.press('ControlOrMeta+End')
  await page.keyboard.type(' Ждём вас.')
  await expect(page.getByText('Брендинг обновлён')).toBeVisible()
  await button(page, 'Предпросмотр').click()
  const preview = page.getByRole('dialog', { name: 'Предпросмотр' })
  await expect(preview).toContainText('Черновик')
  await expect(preview).toContainText('Начнём в понедельник! Ждём вас.')
  await page.keyboard.press('Escape')

  const clients = page.getByRole('navigation').getByRole('link', { name: 'Клиенты' })
  await clients.click()
  await button(page, 'Продолжить редактирование').click()
  // The answer to this save is lost once. The page must recover by itself: no draft, no message
  // about the connection, and no question on leaving.
  await cause(page, { method: 'PUT', path: BRANDING, drop: 'after', times: 1 })
  await button(page, 'Сохранить').click()
  await button(page, 'Предпросмотр').click()
  await expect(preview).not.toContainText('Черновик')
  await page.keyboard.press('Escape')
  await expect(page.getByText('Не удалось подключиться к серверу')).toBeHidden()
  await clients.click()
  await expect(page).toHaveURL(/clients$/)

  const trainer = await signIn('trainer')
  const stored = await readBody<TrainerBranding>(trainer.get('trainers/me/branding'))
  // The test did not touch these images, so saving the other fields must have left them in place.
  expect(stored.photoGuide?.referenceImages).toHaveLength(3)
  await page.goto('/join/marina')
  await expect(page.getByText('Начнём в понедельник! Ждём вас.')).toBeVisible()
  await expect(page.locator(`img[src$="${stored.logoKey}"]`)).toBeVisible()
  // The colour completed above: ff, f6 and a8 are 255, 246 and 168.
  await expect(button(page, 'Далее')).toHaveCSS('background-color', 'rgb(255, 246, 168)')
})
