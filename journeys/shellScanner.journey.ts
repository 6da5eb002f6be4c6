/*
 * Makes the phone's scanner plugin fail in two ways and checks the page's response: a cancelled
 * scan shows no error, while a missing scanner module makes the page scan with its own video, fed
 * by Chromium's fake camera.
 */
import { findChromium } from '../tools/chromium.mjs'
import { expect, test } from './support/shell'

test.use({
  launchOptions: {
    executablePath: findChromium(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

test('the page scans itself, and a closed camera view is no failure', async ({
  page,
  shell,
  signIn,
}) => {
  shell.answer('BarcodeScanner.requestPermissions', () => ({ camera: 'granted' }))
  // Read at the moment of each throw, so changing it later changes the next scan.
  let message = 'scan canceled.'
  shell.answer('BarcodeScanner.scan', () => {
    throw new Error(message)
  })
  await shell.keepSignedIn(await signIn('client'))
  await shell.launch()
  await page.goto('/c/nutrition')
  await page.getByRole('button', { name: 'Добавить в перекус' }).click()
  const open = page.getByRole('button', { name: 'Сканировать штрих-код' })
  await open.click()
  // Proves the scan was tried; without this, the hidden error would prove nothing.
  await expect.poll(() => shell.callsOf('BarcodeScanner.scan')).toHaveLength(1)
  await expect(page.getByText('Не удалось запустить камеру')).toBeHidden()

  message = 'The Google Barcode Scanner Module is not available.'
  await open.click()
  await expect(
    page.getByRole('dialog', { name: 'Сканировать штрих-код' }).locator('video'),
  ).toHaveJSProperty('paused', false)
})
