/*
 * Tests the three places that offer the Android application, and the helpers that format and
 * compare releases. A stubbed `fetch` supplies the release, and the user agent decides which
 * device the components believe they run on. Tests set both before rendering. Several render a
 * component twice, to see what outlasts it.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import type { Component } from 'vue'

import { provideNativeBrowser, type NativeBrowser } from '@/core/nativeBrowser'
import { createAppQueryClient } from '@/core/queryClient'
import type { AndroidReleaseManifest } from '@/domain/androidRelease'
import { playNativeApp } from '@/testing/fakeNativeApp'

import AndroidDownloadCard from './AndroidDownloadCard.vue'
import AndroidPromoBanner from './AndroidPromoBanner.vue'
import { formatReleaseDate, formatReleaseSize, isNewerVersion } from './androidRelease'
import UpdateAvailableBanner from './UpdateAvailableBanner.vue'

const RELEASE: AndroidReleaseManifest = {
  version: '1.4.2',
  fileSize: 12_345_678,
  releaseDate: '2026-11-20',
  downloadUrl: 'https://files.palvano.test/palvano-1.4.2.apk',
  changelog: ['Быстрее запуск'],
}

/**
 * Called anew for each request, so a test can replace it at any time before the fetch.
 */
let answer: () => Response

// Dismissed banners must not carry over to the next test. Vitest runs the returned function as the
// cleanup.
beforeEach(() => {
  localStorage.clear()
  answer = () => Response.json(RELEASE)
  vi.stubGlobal('fetch', async () => answer())
  return () => vi.unstubAllGlobals()
})

const useAndroid = () =>
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (Linux; Android 14)')

/**
 * A new query client for each render keeps the release of an earlier one out of the cache.
 */
function show(component: Component, props = {}) {
  const queryClient = createAppQueryClient()
  return render(component, { props, global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
}

/**
 * Locators search when they are used, so these serve whichever component is rendered.
 */
const download = page.getByRole('link', { name: 'Скачать APK' })
const copy = page.getByRole('button', { name: 'Скопировать ссылку' })

test('a phone downloads the application, any other device hands the link over', async () => {
  const { unmount } = await show(AndroidDownloadCard)
  // 12,345,678 bytes divided by 1,048,576 are 11.77, shown as 11.8.
  await expect.element(page.getByText('Версия 1.4.2 · 11.8 МБ · 20 ноября 2026 г.')).toBeVisible()
  await expect.element(page.getByText('Быстрее запуск')).toBeVisible()
  await expect.element(copy).toBeVisible()
  expect(download.query()).toBeNull()
  // Otherwise the first card's button and changes would still be found beside the compact card.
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
  // The reason appears only after the second attempt has failed, so the wait has to cover the
  // pause before it.
  await expect.element(reason, { timeout: 3000 }).toBeVisible()
  expect(answers).toHaveBeenCalledTimes(2)
})

// The first answer is valid JSON that lacks a required field, the second is a web page with a
// successful status.
test.each([
  ['without a version', () => Response.json({ ...RELEASE, version: undefined })],
  ['that can’t be read', () => new Response('<!doctype html>')],
])('a release %s counts as failed, without a word of the browser’s own', async (_, release) => {
  answer = release
  const { container } = await show(AndroidDownloadCard)
  const failure = page.getByText('Не удалось загрузить информацию о приложении.')
  await expect.element(failure, { timeout: 3000 }).toBeVisible()
  // The failure text is all the card shows, so no message of the JSON parser gets through.
  expect(container.textContent).toBe(failure.element().textContent)
})

test('no odd address becomes a link', async () => {
  useAndroid()
  // A `javascript:` address would run as a script when clicked. The card links to a path on the
  // page's own origin instead.
  answer = () => Response.json({ ...RELEASE, downloadUrl: 'javascript:alert(1)' })
  await show(AndroidDownloadCard)
  await expect.element(download).toHaveAttribute('href', `${location.origin}/releases/palvano.apk`)
})

test('the Android shell offers each new version once', async () => {
  useAndroid()
  // The banner is for the installed application, so the test also plays the native platform.
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  playNativeApp()
  const open = vi.fn<NativeBrowser['open']>().mockResolvedValue()
  provideNativeBrowser({
    open,
    close: async () => undefined,
    addListener: async () => ({ remove: async () => undefined }),
  })
  const first = await show(UpdateAvailableBanner)
  await expect.element(page.getByText('Доступна новая версия 1.4.2')).toBeVisible()
  await page.getByRole('button', { name: 'Обновить' }).click()
  // The download goes through the native browser, not through a link on the page.
  expect(open).toHaveBeenCalledWith({ url: RELEASE.downloadUrl })
  await page.getByRole('button', { name: 'Закрыть' }).click()
  await expect.element(page.getByText('Доступна новая версия')).not.toBeInTheDocument()
  await first.unmount()

  // Closing the banner for 1.4.2 must not silence it for 1.4.3.
  answer = () => Response.json({ ...RELEASE, version: '1.4.3' })
  await show(UpdateAvailableBanner)
  await expect.element(page.getByText('Доступна новая версия 1.4.3')).toBeVisible()
})

// Parts are compared as numbers: 10 is above 9, though as text it would sort below. A missing part
// equals 0, so 1.4 is not newer than 1.4.0. A version with a leading letter is never offered, even
// where its number is higher.
test.each([
  ['1.10.0', '1.9.5', true],
  ['1.4', '1.4.0', false],
  ['2.0.0-beta', '2.0.0', false],
  ['v2.0.0', '1.0.0', false],
  ['1.9.9', '2.0.0', false],
])('%s after %s is new: %s', (candidate, current, isNew) => {
  expect(isNewerVersion(candidate, current)).toBe(isNew)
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
  // A fresh render stays empty too, so the dismissal outlives the component.
  await show(AndroidPromoBanner)
  expect(offer.query()).toBeNull()
})

test('sizes keep one decimal, dates that can’t be read stay as they are', () => {
  // Exactly 50 × 1,048,576 bytes; the zero after the point is kept.
  expect(formatReleaseSize(52_428_800)).toBe('50.0 МБ')
  expect(formatReleaseDate('скоро')).toBe('скоро')
})
