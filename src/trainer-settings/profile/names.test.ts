/*
 * Runs the names form against a fake service that keeps one profile in `stored`: a PUT writes the
 * names there and other requests read them back. Tests steer it through the shared variables, and
 * `open` waits for the first load before it hands out the form.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'

import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useNamesForm } from './names'

const STORED = { firstName: 'Марина', lastName: 'Соболева', email: 'marina@palvano.test' }

let stored: typeof STORED
let isLost: boolean
/**
 * Runs in the middle of a PUT and isn't reset between tests, so a test that submits must assign it
 * first.
 */
let whileSaving: () => void

beforeEach(async () => {
  setActivePinia(createPinia())
  stored = STORED
  isLost = false
  await startFakeService(async (request) => {
    if (request.method !== 'PUT') return stored
    const { firstName, lastName } = await request.json()
    whileSaving()
    // Stored before the answer can get lost, so a save that seems to fail has still taken effect.
    // 'Сова ' is kept as 'Сова'.
    stored = { ...stored, firstName: firstName.trim(), lastName: lastName.trim() }
    if (isLost) throw new TypeError('Failed to fetch')
    return {}
  })
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => vi.unstubAllGlobals()
})

async function open() {
  const { result, queryClient } = await openScreen(useNamesForm)
  const { form } = result
  await vi.waitFor(() => expect(form.values.value.firstName).toBe('Марина'))
  const type = (lastName: string) => (form.values.value.lastName = lastName)
  const refresh = () => queryClient.refetchQueries({ queryKey: queryKeys.trainer.profile() })
  return { form, type, refresh, submit: () => form.submit(new Event('submit')) }
}

test.each([
  ['the same names', { email: 'new@palvano.test' }, 'Сова', true],
  ['others', { lastName: 'Орлова' }, 'Орлова', false],
])('a refresh that brings %s', async (_, change, shown, isChanged) => {
  const { form, type, refresh } = await open()
  type('Сова')
  // A new email leaves the names equal, so the draft 'Сова' stays; a new last name replaces it.
  stored = { ...stored, ...change }
  await refresh()
  await vi.waitFor(() => expect(form.values.value.lastName).toBe(shown))
  expect(form.isChanged.value).toBe(isChanged)
})

test('names changed in another tab are there for whoever comes back, however soon', async () => {
  const { form } = await open()
  stored = { ...stored, firstName: 'Ольга' }
  document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
  await vi.waitFor(() => expect(form.values.value.firstName).toBe('Ольга'))
})

test.each([false, true])('what is typed during a save stays, its answer lost: %s', async (lost) => {
  const { form, type, refresh, submit } = await open()
  isLost = lost
  type('Сова ')
  whileSaving = () => type('Совина')
  expect(await submit()).toBe(true)
  await refresh()
  expect(form.values.value.lastName).toBe('Совина')
  expect(form.isChanged.value).toBe(true)
  // The form now compares with 'Сова', so even the old name counts as a change.
  type('Соболева') // the name from before the save
  expect(form.isChanged.value).toBe(true)
  type('Сова')
  expect(form.isChanged.value).toBe(false)
})
