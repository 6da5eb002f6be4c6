import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import type { Component } from 'vue'

import { createAppQueryClient } from '@/core/queryClient'
import type { AndroidReleaseManifest } from '@/domain/androidRelease'

import AndroidDownloadCard from './AndroidDownloadCard.vue'
import AndroidPromoBanner from './AndroidPromoBanner.vue'
import { formatReleaseDate, formatReleaseSize } from './androidRelease'

const RELEASE: AndroidReleaseManifest = {
  version: '1.4.2',
  fileSize: 12_345_678,
  releaseDate: '2026-11-20',
  downloadUrl: 'https://files.palvano.test/palvano-1.4.2.apk',
  changelog: ['Быстрее запуск'],
}

let answer: () => Response

beforeEach(() => {
  localStorage.clear()
  answer = () => Response.json(RELEASE)
  vi.stubGlobal('fetch', async () => answer())
  return () => vi.unstubAllGlobals()
})

const useAndroid = () =>
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (Linux; Android 14)')

function show(component: Component, props = {}) {
  const queryClient = createAppQueryClient()
  return render(component, { props, global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
}

const download = page.getByRole('link', { name: 'Скачать APK' })
const copy = page.getByRole('button', { name: 'Скопировать ссылку' })

test('a phone downloads the application, any other device hands the link over', async () => {
  const { unmount } = await show(AndroidDownloadCard)
  await expect.element(page.getByText('Версия 1.4.2 · 11.8 МБ · 20 ноября 2026 г.')).toBeVisible()
  await expect.element(page.getByText('Быстрее запуск')).toBeVisible()
  await expect.element(copy).toBeVisible()
  expect(download.query()).toBeNull()
  await unmount()

  useAndroid()
  await show(AndroidDownloadCard, { compact: true })
  await expect.element(download).toHaveAttribute('href', RELEASE.downloadUrl)
  expect(copy.query()).toBeNull()
  expect(page.getByText('Быстрее запуск').query()).toBeNull()
})

test('a release that does not load is tried once more, then the card says why', async () => {
  const answers = vi.fn<() => Response>(() => new Response(null, { status: 503 }))
  answer = answers
  await show(AndroidDownloadCard)
  const reason = page.getByText('Не удалось загрузить manifest.json (503)')
  await expect.element(reason, { timeout: 3000 }).toBeVisible()
  expect(answers).toHaveBeenCalledTimes(2)
})

test('the offer shows in browsers on Android until it is dismissed', async () => {
  const offer = page.getByRole('region', { name: 'Скачать приложение для Android' })
  const desktop = await show(AndroidPromoBanner)
  expect(offer.query()).toBeNull()
  await desktop.unmount()

  useAndroid()
  const phone = await show(AndroidPromoBanner)
  await expect.element(download).toBeVisible()
  await page.getByRole('button', { name: 'Скрыть' }).click()
  expect(offer.query()).toBeNull()
  await phone.unmount()
  await show(AndroidPromoBanner)
  expect(offer.query()).toBeNull()
})

test('sizes keep one decimal, dates that can’t be read stay as they are', () => {
  expect(formatReleaseSize(52_428_800)).toBe('50.0 МБ')
  expect(formatReleaseDate('скоро')).toBe('скоро')
})
