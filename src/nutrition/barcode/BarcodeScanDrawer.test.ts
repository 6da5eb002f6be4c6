/*
 * Tests the drawer for scanning barcodes from the outside: a canvas plays the camera, and stubs
 * play the browser's detector and the scanner of the Android shell. The tests check the code and
 * source that `onScanned` gets, that the drawer asks to be closed, that no camera track stays
 * live, and which results are reported to the server.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { provideNativeBarcodeScanner } from '@/core/nativeBarcodeScanner'
import { drawBarcode } from '@/testing/drawBarcode'

import BarcodeScanDrawer from './BarcodeScanDrawer.vue'

/**
 * The last digit is a valid check digit: the others, weighted 1 and 3 in turn, add up to 117, and
 * 3 more make 120.
 */
const CODE = '4601234567893'

const streams: MediaStream[] = []
let repainting: ReturnType<typeof setInterval> | undefined

/**
 * `streams` keeps each stream handed out, so its tracks can be examined after the drawer has let
 * go of them.
 */
const isCameraOn = (): boolean =>
  streams.some((stream) => stream.getTracks().some(({ readyState }) => readyState === 'live'))

/** Makes the fake camera show a picture. */
function film(picture: HTMLCanvasElement) {
  const context = picture.getContext('2d')
  // A captured canvas gives frames only when it is painted, so a still picture would leave the
  // reader waiting. One pixel in the corner does not harm the code.
  repainting = setInterval(() => context?.fillRect(0, 0, 1, 1), 30) // drawing sends a frame
  return vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async () => {
    const stream = picture.captureStream()
    streams.push(stream)
    return stream
  })
}

async function openDrawer() {
  const onScanned = vi.fn()
  const { emitted, rerender } = await render(BarcodeScanDrawer, {
    props: { open: true, onScanned },
  })
  return {
    onScanned,
    close: () => rerender({ open: false }),
    // The comparison is with the whole list of events, so a second request to close would fail the
    // test if it came before the check.
    isClosed: () => expect.poll(() => emitted('update:open')).toEqual([[false]]),
  }
}

const typeDigits = page.getByRole('button', { name: 'Ввести цифры вручную' })
const digits = page.getByLabelText('Штрих-код (8–14 цифр)')

/**
 * Kept from before the spy is set; calling `fetch` inside the mock would call the mock itself
 * again.
 */
const fetchReally = fetch
const reports: unknown[] = []
beforeEach(() => {
  reports.length = 0
  vi.spyOn(window, 'fetch').mockImplementation(async (address, options) => {
    // Only the reports are caught and answered here; other requests, such as those for files the
    // page needs, go through.
    if (!String(address).endsWith('/client-operational-events'))
      return fetchReally(address, options)
    reports.push(JSON.parse(String(options?.body)).result)
    return new Response(null, { status: 204 })
  })
})

afterEach(() => {
  clearInterval(repainting)
  streams.length = 0
  vi.unstubAllGlobals()
})

test('a code before the camera is read, told once, and the camera goes off', async () => {
  film(await drawBarcode(CODE))
  const { onScanned, isClosed } = await openDrawer()
  await isClosed()
  expect(onScanned).toHaveBeenCalledExactlyOnceWith(CODE, {
    source: 'wasm-barcode-decoder',
    attempts: expect.any(Number),
    elapsedMs: expect.any(Number),
  })
  expect(isCameraOn()).toBe(false)
  expect(reports).toEqual(['completed'])
})

// A detector that knows only QR codes is of no use for products, so its presence alone must not
// decide the choice.
test.each([
  { knows: ['qr_code'], source: 'wasm-barcode-decoder' },
  { knows: ['qr_code', 'ean_13'], source: 'native-barcodedetector' },
])('a browser whose own detector knows $knows scans with $source', async ({ knows, source }) => {
  // The first value is no product code; the scan has to pass over it and find the second one in
  // the same frame.
  const detect = async () => [{ rawValue: '123' }, { rawValue: CODE }]
  const Detector = Object.assign(
    vi.fn(function detector() {
      return { detect }
    }),
    { getSupportedFormats: async () => knows },
  )
  vi.stubGlobal('BarcodeDetector', Detector)
  film(await drawBarcode(CODE))
  const { onScanned, isClosed } = await openDrawer()
  await isClosed()
  expect(onScanned).toHaveBeenCalledExactlyOnceWith(CODE, expect.objectContaining({ source }))
})

// The QR code is readable but holds an address instead of a product code, so the scan goes on
// until the drawer is closed.
test('what is no product is passed over, and closing turns the camera off at once', async () => {
  film(await drawBarcode('https://example.org', 'QRCode'))
  const { onScanned, close } = await openDrawer()
  await expect.element(page.getByText('Наведите камеру на штрих-код товара')).toBeVisible()
  await expect.element(page.getByText('Поднесите ближе')).toBeVisible()
  expect(isCameraOn()).toBe(true)
  await close()
  // Checked once without polling, because the camera has to be off as soon as the closing is
  // rendered.
  expect(isCameraOn()).toBe(false)
  expect(onScanned).not.toHaveBeenCalled()
  expect(reports).toEqual(['abandoned'])
})

test('a camera that is allowed only after the drawer was closed stays off', async () => {
  const picture = document.createElement('canvas')
  picture.getContext('2d')
  const open = film(picture)
  const stream = picture.captureStream()
  streams.push(stream)
  let allow = () => {}
  // The request for the camera stays open until `allow` is called, as if the user had not yet
  // answered the browser's question.
  open.mockReturnValue(new Promise((resolve) => (allow = () => resolve(stream))))
  const { close } = await openDrawer()
  await expect.element(page.getByText('Запрашиваем доступ к камере…')).toBeVisible()
  // The camera must have been requested before the drawer closes, or there would be no late
  // permission to test.
  await expect.poll(() => open.mock.calls.length).toBe(1)
  await close()
  allow()
  // The stream arrives live and has to be stopped by the scan that asked for it, which takes a
  // moment.
  await expect.poll(isCameraOn).toBe(false)
})

test.each([
  ['NotAllowedError', 'Доступ к камере запрещён. Разрешите доступ в настройках браузера.'],
  ['NotFoundError', 'Камера не найдена. Подключите камеру или попробуйте на телефоне.'],
  ['NotReadableError', 'Камера занята другим приложением. Закройте его и повторите попытку.'],
])('%s: the drawer says why, and takes typed digits', async (name, text) => {
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockRejectedValue(new DOMException('', name))
  const { onScanned, isClosed } = await openDrawer()
  await expect.element(page.getByRole('alert')).toHaveTextContent(text)
  await typeDigits.click()
  // The check digit should be 3, not 0, so the code is refused. One Backspace and a 3 then correct
  // it.
  await userEvent.keyboard('4601234567890{Enter}')
  await expect
    .element(digits)
    .toHaveAccessibleDescription('Проверьте цифры: контрольная сумма не сходится')
  await userEvent.keyboard('{Backspace}3{Enter}')
  await isClosed()
  expect(onScanned).toHaveBeenCalledExactlyOnceWith(
    CODE,
    expect.objectContaining({ source: 'manual', attempts: 0 }),
  )
})

test('a camera that goes away in the middle is told', async () => {
  film(document.createElement('canvas'))
  await openDrawer()
  await expect.element(typeDigits).toBeVisible()
  // The event is dispatched by hand because stopping a track from a script does not fire `ended`.
  for (const track of streams[0]?.getTracks() ?? []) track.dispatchEvent(new Event('ended'))
  await expect.element(page.getByRole('alert')).toHaveTextContent(/^Не удалось запустить камеру/)
})

// An empty list of barcodes means that the user left the scanner: the drawer closes without a
// code. A refused permission keeps it open, with a hint to the settings and the way to type the
// digits.
test.each([
  { camera: 'granted', rawValue: CODE, outcome: 'scanned' },
  { camera: 'granted', rawValue: undefined, outcome: 'cancelled' },
  { camera: 'denied', rawValue: undefined, outcome: 'refused' },
])('the scanner of the Android shell: $outcome', async ({ camera, rawValue, outcome }) => {
  // The Capacitor stub and the Android user agent together make the scan go through the plugin
  // instead of the page's camera.
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('Mozilla/5.0 (Linux; Android 14)')
  provideNativeBarcodeScanner({
    requestPermissions: async () => ({ camera }),
    scan: async () => ({ barcodes: rawValue ? [{ rawValue }] : [] }),
    stopScan: async () => {},
  })
  const { onScanned, isClosed } = await openDrawer()
  if (outcome === 'refused') {
    await expect.element(page.getByRole('alert')).toHaveTextContent(/Настройки → Palvano → Камера/)
    await expect.element(typeDigits).toBeVisible()
  } else {
    await isClosed()
    expect(onScanned.mock.calls.map(([code]) => code)).toEqual(rawValue ? [rawValue] : [])
  }
})
