/*
 * Runs the barcode and label flow in a client's diary against a fake service, and checks which
 * next step it takes and which notice it leaves. Each test supplies the answers to barcode
 * lookups; food cards come from a fixed rule in `open`. The steps are mocks, so a test can tell
 * opening a food from creating one.
 */
import { expect, test, vi } from 'vitest'

import type { LabelScanReview } from '@/domain/labelScan'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { clientScope, provideDiaryScope } from '../scope'
import type { UnknownFood } from './unknownFood'
import { useFoundProduct } from './useFoundProduct'

/**
 * Thirteen digits, within the accepted 8 to 14, and different from the label's code, so that
 * leftovers of the label would show.
 */
const CODE = '2900000000018'

const label: LabelScanReview = {
  gtin: '2900000099999',
  name: 'Сырок',
  macrosPer100: { calories: 407, protein: 8.5, fat: 27.8, carbs: 32 },
  quantityUnit: null,
  servingAmount: 40,
  gateReasons: [],
}

const missing = () => new Response(null, { status: 404 })

const card = {
  catalogItemId: 'curd',
  names: { ru: 'Творог', en: null, th: null },
  macrosPer100: { calories: 118, protein: 15.5, fat: 5, carbs: 2.8, fiber: null },
}

/**
 * `lookUp` answers barcode requests alone. Any other request gets the card, except for the food id
 * `deleted`, whose card is a 404.
 */
async function open(lookUp: (request: Request) => unknown) {
  const requests = await startFakeService((request) => {
    if (request.url.includes('barcode')) return lookUp(request)
    return request.url.endsWith('/deleted') ? missing() : card
  })
  // Kept outside the steps because `isOpen` must give the current value when an answer arrives,
  // after a test may have called `close`.
  let isOpen = true
  const steps = {
    isOpen: () => isOpen,
    select: vi.fn<(food: { name: string }) => void>(),
    create: vi.fn<(food: UnknownFood) => void>(),
    searchFor: vi.fn<(name: string) => void>(),
  }
  const { result } = await openScreen(() => {
    provideDiaryScope(clientScope)
    return useFoundProduct(steps)
  })
  return { ...steps, product: result, requests, close: () => (isOpen = false) }
}

test('what a label has filled in stays with its notice, and goes with the next code', async () => {
  const { product, create } = await open(missing)
  product.completeLabel(label)
  const filledIn = {
    barcode: label.gtin,
    initialName: 'Сырок',
    initialMacros: label.macrosPer100,
    initialUnit: 'g',
    initialServing: 40,
  }
  // The label has no unit, so 'g' is filled in. The match is partial because the food also carries
  // a notice text.
  expect(create).toHaveBeenLastCalledWith(expect.objectContaining(filledIn))
  expect(product.notice.value?.food).toEqual(expect.objectContaining(filledIn))

  await product.findByBarcode(CODE)
  // An exact match: neither the name nor the macros of the label may leak into the food of the
  // next code.
  expect(create).toHaveBeenLastCalledWith({ barcode: CODE })
  expect(product.notice.value).toBeUndefined()
})

// In the second row the service repeats the code as the name. That is no real name, so it must not
// become the initial one.
test.each([
  ['nobody knows', undefined, { barcode: CODE }],
  ['nobody has named', { foodId: null, name: CODE, barcode: CODE }, { barcode: CODE }],
  [
    'nobody has a card of',
    { foodId: null, name: 'Творог', barcode: CODE },
    { barcode: CODE, initialName: 'Творог' },
  ],
])('a product that %s is made by hand', async (_what, answer, food) => {
  const { product, create, select } = await open(() => answer ?? missing())
  await product.findByBarcode(CODE)
  expect(create).toHaveBeenCalledExactlyOnceWith(food)
  expect(select).not.toHaveBeenCalled()
})

test('the same code counts each time: after a failure, and with a known answer', async () => {
  const answers = [
    new Response(null, { status: 500 }),
    { foodId: 'curd', name: 'Творог', barcode: CODE },
  ]
  const { product, select, requests } = await open(() => answers.shift())
  await product.findByBarcode(CODE)
  expect(product.notice.value?.title).toBe('Не удалось проверить штрих-код')
  await product.findByBarcode(CODE)
  await product.findByBarcode(CODE)
  expect(select).toHaveBeenCalledTimes(2)
  // Three scans make two lookups: the failed one is not remembered, while the third scan reuses
  // the second answer and still selects the food.
  expect(requests.filter((request) => request.includes('barcode'))).toHaveLength(2)
})

test('a card that was deleted elsewhere is unknown, and not broken', async () => {
  // The first lookup leads to a card that answers 404, which triggers a second lookup. That one
  // finds nothing, so the product is created by hand instead of being reported as a failure.
  const answers = [{ foodId: 'deleted', name: 'Творог', barcode: CODE }, missing()]
  const { product, create } = await open(() => answers.shift())
  await product.findByBarcode(CODE)
  expect(create).toHaveBeenCalledExactlyOnceWith({ barcode: CODE })
  expect(product.notice.value).toBeUndefined()
})

test('only the latest code opens anything, and nothing once the search was closed', async () => {
  let answer: (found: unknown) => void = () => undefined
  // The promise executor runs at once, so `answer` is already the resolver here and the test
  // decides when the lookup of `CODE` ends.
  const found = new Promise((resolve) => (answer = resolve))
  const { product, select, create, close } = await open(({ url }) =>
    url.includes(CODE) ? found : missing(),
  )
  const first = product.findByBarcode(CODE)
  await product.findByBarcode('12345670')
  expect(create).toHaveBeenCalledExactlyOnceWith({ barcode: '12345670' })
  const again = product.findByBarcode(CODE)
  close()
  answer({ foodId: 'curd', name: 'Творог', barcode: CODE })
  // Both lookups now get a usable answer. The first is dropped because newer scans have begun, the
  // repeated one because the search is closed.
  await Promise.all([first, again])
  expect(select).not.toHaveBeenCalled()
})
