/*
 * Tests the measurement form in a browser against a fake service that keeps its sets in memory.
 * Each test steers the service through faults and isListLost, then checks what the form shows and
 * what arrived in sent. The state is shared by the tests and therefore set anew before each one.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { createAppQueryClient } from '@/core/queryClient'
import type { MeasurementsEntry, OwnMeasurements } from '@/domain/progress'
import { startFakeService } from '@/testing/fakeService'

import { selfScope } from './scope'
import TrackedMeasurements from './TrackedMeasurements.vue'

const KEY = 'selfProgress.measurementPoints'
const LAST = { id: 'last', recordedDate: '2020-05-01' }

let stored: MeasurementsEntry[]
let sent: OwnMeasurements[]
/** The faults of the next requests. */
let faults: ('lost' | 'refused')[]
/**
 * While true, reading the list fails as if there were no connection.
 */
let isListLost: boolean

beforeEach(async () => {
  // The chosen points are kept in localStorage, which would carry over from one test to the next.
  localStorage.removeItem(KEY)
  stored = [{ ...LAST, entries: [{ measurementPointId: 1, value: 91.3 }] }]
  sent = []
  faults = []
  isListLost = false
  await startFakeService(async (request) => {
    if (request.method === 'GET') {
      if (isListLost) throw new TypeError('Failed to fetch')
      return stored
    }
    const body: OwnMeasurements = await request.json()
    sent.push(body)
    // Each fault is used up by one request; once the list is empty, requests succeed.
    const fault = faults.shift()
    if (fault === 'refused') return new Response(null, { status: 500 })
    // Stored before the lost fault is thrown: the service then has the set although the sender
    // sees a failure. A refused request returns earlier and stores nothing.
    stored = [{ id: `set ${sent.length}`, ...body }, ...stored]
    if (fault === 'lost') throw new TypeError('Failed to fetch')
    return new Response(null, { status: 204 })
  })
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => vi.unstubAllGlobals()
})

const open = () =>
  render(TrackedMeasurements, {
    props: { scope: selfScope },
    global: { plugins: [[VueQueryPlugin, { queryClient: createAppQueryClient() }]] },
  })

const field = (name: string) => page.getByRole('spinbutton', { name: `${name}, см` })
const button = (name: string) => page.getByRole('button', { name, exact: true })
const record = button('Записать замеры')
const listFields = () =>
  page
    .getByRole('spinbutton')
    .elements()
    .map((input) => input.closest('li')?.textContent?.trim())

// Nothing stored, broken JSON and an object instead of an array all lead to the four default
// points. In an array, unusable entries and the repeated 3 are dropped, while an empty array is
// respected and asks for nothing.
test.each([
  [null, ['Грудь, см', 'Талия, см', 'Бицепс, см', 'Плечи, см']],
  ['{"1":', ['Грудь, см', 'Талия, см', 'Бицепс, см', 'Плечи, см']],
  ['{"points":[1]}', ['Грудь, см', 'Талия, см', 'Бицепс, см', 'Плечи, см']],
  ['[8,null,"x",3,42,3]', ['Бёдра, см', 'Шея, см']],
  ['[]', []],
])('a kept list of points such as %s asks for %j', async (kept, labels) => {
  if (kept) localStorage.setItem(KEY, kept)
  await open()
  await expect.element(record).toBeDisabled()
  expect(listFields()).toEqual(labels)
})

test('only what is asked for is sent, and what was typed for another point waits for it', async () => {
  await open()
  await expect.element(field('Грудь')).toHaveAttribute('placeholder', '91.3')
  await expect.element(field('Талия')).toHaveAttribute('placeholder', 'см')
  await field('Грудь').fill('85,5')
  await field('Талия').fill('70')
  // The zero never appears in the entries sent below, so it does not count as a measurement.
  await field('Бицепс').fill('0')
  await button('Настроить').click()
  // Takes the waist (2) off the list and then adds the neck (8), hence the stored ids.
  await button('Талия').click()
  await button('Шея').click()
  expect(localStorage.getItem(KEY)).toBe('[1,4,7,8]')

  faults = ['refused']
  await record.click()
  await expect.poll(() => sent).toHaveLength(1)
  await expect.element(record).toBeEnabled()
  expect(sent[0]?.entries).toEqual([{ measurementPointId: 1, value: 85.5 }])
  // Asks for the waist again: the 70 typed earlier has outlasted both its removal and the refused
  // request.
  await button('Талия').click()
  await expect.element(field('Талия')).toHaveValue('70')

  await record.click()
  await expect.element(field('Грудь')).toHaveAttribute('placeholder', '85.5')
  expect(sent[1]?.entries.map(({ measurementPointId }) => measurementPointId)).toEqual([1, 2])
  await expect.element(field('Талия')).toHaveValue('')
})

test('a set whose answer was lost is recorded once', async () => {
  await open()
  await field('Грудь').fill('85,5')
  // The set gets stored but its answer is lost, and the list that could prove it is stored cannot
  // be read either. The typed value therefore has to stay in the field.
  faults = ['lost']
  isListLost = true
  await userEvent.click(record)
  await expect.element(record).toBeEnabled()
  await expect.element(field('Грудь')).toHaveValue('85,5')

  isListLost = false
  await userEvent.click(record)
  await expect.element(field('Грудь')).toHaveValue('')
  // The second click clears the field without another POST, since the list can be read again and
  // contains the set.
  expect(sent).toHaveLength(1)
})
