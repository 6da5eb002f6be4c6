/*
 * Checks which theme and colours the inline script of the host page and of the offline page
 * applies for a stored theme and a preferred colour scheme. Each case fills localStorage and
 * emulates the scheme first, because the script reads them while loading, then paints both pages
 * one after the other in a shared iframe.
 */
import { afterEach, expect, test } from 'vitest'
import { cdp } from 'vitest/browser'

import hostPage from '../../index.html?raw'

const KEY = 'palvano-theme'
const LIGHT = { theme: 'light', background: '#f5f4ed', foreground: '#1a1a18' }
const DARK = { theme: 'dark', background: '#141413', foreground: '#e8e6dc' }

const frame = document.createElement('iframe')

/** Runs the inline script of index.html in an iframe, without the application. */
async function paint(html: string, prefix: string) {
  // The listener is attached before the frame gets its content, so the load event can't be missed.
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve, { once: true }))
  frame.srcdoc = html.replace(/<script type="module".*?<\/script>/gs, '')
  document.body.append(frame)
  await loaded
  const page = frame.contentDocument
  if (!page) throw new Error('The page did not load')
  const { dataset, style } = page.documentElement
  return {
    theme: dataset.theme,
    background: style.getPropertyValue(`--${prefix}bg`),
    foreground: style.getPropertyValue(`--${prefix}fg`),
    browser: page.querySelector<HTMLMetaElement>('meta[name="theme-color"]')?.content,
  }
}

const preferScheme = (value: string) =>
  cdp().send('Emulation.setEmulatedMedia', {
    features: [{ name: 'prefers-color-scheme', value }],
  })

afterEach(async () => {
  frame.remove()
  localStorage.clear()
  await preferScheme('')
})

/**
 * Only 'system' follows the preferred scheme; with nothing stored the page is light even if dark
 * is preferred. A value wrapped in JSON quotes once or twice still counts as dark.
 */
const CASES = [
  { stored: null, prefers: 'dark', expected: LIGHT },
  { stored: 'light', prefers: 'dark', expected: LIGHT },
  { stored: 'dark', prefers: 'light', expected: DARK },
  { stored: '"dark"', prefers: 'light', expected: DARK },
  { stored: String.raw`"\"dark\""`, prefers: 'light', expected: DARK },
  { stored: 'system', prefers: 'light', expected: LIGHT },
  { stored: 'system', prefers: 'dark', expected: DARK },
]

test.each(CASES)('$stored stored, $prefers preferred', async ({ stored, prefers, expected }) => {
  if (stored !== null) localStorage.setItem(KEY, stored)
  await preferScheme(prefers)
  const offlinePage = await (await fetch('/offline.html')).text()

  expect(await paint(hostPage, 'splash-')).toEqual({
    ...expected,
    browser: expected === DARK ? '#141413' : '#c96442',
  })
  // The offline page is expected to have no theme-color meta element, hence undefined.
  expect(await paint(offlinePage, '')).toEqual({ ...expected, browser: undefined })
})
