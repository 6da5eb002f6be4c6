/*
 * Drives the toasts of a recovery in a real browser page, the way a user would press and close
 * them. Each test imports a fresh copy of the module, so the held offer, the mark of a missing
 * section and the two places start empty. The fake actions copy the real order of events: they
 * call back into `offerReload` or `showBlock` first and only then return their outcome, while the
 * progress message is showing.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { beginUnsafeWork } from '@/core/unsafeWork'

import ApplicationToaster from '../ApplicationToaster.vue'
import type { RecoveryAction } from './outcomes'
import type * as RecoveryToasts from './recoveryToasts'

const HEADER = 56

const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * Matches part of a message too, so the tests can quote just its beginning.
 */
const text = (words: string) => page.getByText(words)

let toasts: typeof RecoveryToasts
/**
 * Must not be reset between tests: a repeated number would return a module that still holds an
 * earlier test's offer.
 */
let pageLoads = 0

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  await page.viewport(390, 844)
  await render(ApplicationToaster)
  // The query string bypasses the module cache, as after a page load.
  pageLoads += 1
  toasts = await import(/* @vite-ignore */ `./recoveryToasts.ts?page=${pageLoads}`)
})

test('an update that has to wait says for what, and is offered again', async () => {
  // The save reminder appears only while online with `canAutoReload()` false, which this work
  // brings about.
  const end = beginUnsafeWork()
  const update: RecoveryAction = async () => {
    toasts.offerReload(update)
    return 'deferred'
  }
  toasts.offerUpdate(update)
  await button('Обновить').click()
  await expect.element(text('Сначала сохраните изменения')).toBeVisible()
  await expect.element(text('Приложение нужно обновить')).toBeVisible()
  await expect.element(text('Доступна новая версия')).not.toBeInTheDocument()
  // `unsafeWork` is imported once for all tests, so work left open here would count in the next
  // ones.
  end()
})

test('an offer that was closed stays away, but not what is said of a section', async () => {
  const retry: RecoveryAction = async () => 'reloading'
  toasts.offerReload(retry)
  await button('Закрыть').first().click()
  await expect.element(text('Приложение нужно обновить')).not.toBeInTheDocument()
  // Ignored: the first action is still held after closing, and no section is missing yet.
  toasts.offerReload(retry)
  toasts.recoverVisibly(async () => {
    toasts.offerReload(retry)
    return 'deferred'
  })
  await expect.element(text('Не удалось открыть раздел')).toBeVisible()
  await expect.element(text('Приложение нужно обновить')).not.toBeInTheDocument()
  // The action resolves to `reloading`, the one outcome after which the progress message is not
  // cleared.
  await button('Перезагрузить').click()
  await expect.element(text('Обновляем приложение…')).toBeVisible()
})

test('a failure takes the place of the offer, keeps its button, and goes with the release', async () => {
  const update: RecoveryAction = async () => {
    toasts.offerReload(update)
    toasts.showBlock('release-marker-unverified')
    return 'blocked'
  }
  toasts.offerUpdate(update)
  await button('Обновить').click()
  await expect.element(text('Не удалось обновить приложение')).toBeVisible()
  // Changes nothing, as the place shows a failure. Without that check the offer would replace the
  // explanation.
  toasts.offerUpdate(update)
  const messages = () => [...document.querySelectorAll('[data-sonner-toast]')]
  await expect.poll(messages).toHaveLength(1)
  await expect.poll(() => messages()[0]?.getBoundingClientRect().top).toBeGreaterThan(HEADER)
  await button('Обновить').click()
  await expect.element(text('Не удалось обновить приложение')).toBeVisible()
  toasts.withdrawUpdate()
  await expect.poll(messages).toEqual([])
})

test('without a connection an update only says so, and is offered again with the next one', async () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  const update: RecoveryAction = async () => {
    toasts.offerReload(update)
    return 'deferred'
  }
  toasts.offerUpdate(update)
  await button('Обновить').click()
  await expect.element(text('Нет подключения к интернету')).toBeVisible()
  // The offer isn't shown while offline, so the progress message is cleared and just the warning
  // is left.
  await expect.poll(() => document.querySelectorAll('[data-sonner-toast]').length).toBe(1)
  await text('Нет подключения к интернету').hover() // messages below the pointer stay
  onLine.mockReturnValue(true)
  // Fires the listener that `offerReload` left behind. It takes the warning back and offers the
  // update, since the same action is still held.
  window.dispatchEvent(new Event('online'))
  await expect.element(text('Доступна новая версия')).toBeVisible()
  await expect.element(button('Обновить')).toBeVisible()
  await expect.element(text('Нет подключения к интернету')).not.toBeInTheDocument()
})

test('that the application works offline is said once no dialog is open', async () => {
  const dialog = document.createElement('dialog')
  document.body.append(dialog)
  dialog.show()
  toasts.showOfflineReady()
  await expect.element(text('Приложение готово')).not.toBeInTheDocument()
  // The message checks again every second, so it follows the removal with a delay.
  dialog.remove()
  await expect.element(text('Приложение готово')).toBeVisible()
})
