/*
 * Tests the order, the limits and the repetition of prefetching by the requests that reach a fake
 * service. `shown` plays the current page of the list, and the returned `warm` plays the pointer
 * over a row.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'

import { anna } from '@/clients/client.fixture'
import { markServerDegraded, markServerHealthy } from '@/core/connectivity'
import type { ClientListItem } from '@/domain/client'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useClientWarmer } from './useClientWarmer'

const listed = (id: string, activeProgramStatus: string | null = null): ClientListItem => ({
  ...anna,
  id,
  trainerNote: null,
  activeProgramStatus,
})

const shown = ref<ClientListItem[]>([])
beforeEach(() => {
  shown.value = []
  markServerHealthy()
})

const openRoster = async () => (await openScreen(() => useClientWarmer(shown))).result

test('two clients are fetched at once, and the one pointed at last comes next', async () => {
  // Holds each answer back under the last character of its address, so the test decides when a
  // request ends.
  const answers = new Map<string, () => void>()
  const requests = await startFakeService(
    ({ url }) => new Promise((resolve) => answers.set(url.slice(-1), () => resolve({}))),
  )
  const warm = await openRoster()
  // Clients 1 and 2 take both places. Then 3 waits, 4 goes ahead of it, and the second 1 is
  // ignored because it is still running.
  for (const id of ['1', '2', '3', '4', '1']) warm(listed(id))
  await vi.waitFor(() => expect(requests).toEqual(['GET clients/1', 'GET clients/2']))
  answers.get('1')?.()
  await vi.waitFor(() => expect(requests.slice(2)).toEqual(['GET clients/4']))
})

test('the program comes along, and only what failed is asked for again', async () => {
  let status = 500
  const requests = await startFakeService(({ url }) => {
    // Of the two programs only the active one is fetched in detail.
    if (url.endsWith('clientId=1')) return [{ id: 'old' }, { id: 'current', status: 'Active' }]
    return url.endsWith('clients/1') ? new Response('{}', { status }) : {}
  })
  const warm = await openRoster()
  const client = listed('1', 'Active')
  warm(client)
  const all = ['GET clients/1', 'GET programs/current', 'GET programs?clientId=1']
  await vi.waitFor(() => expect(requests.toSorted()).toEqual(all))

  requests.length = 0
  status = 200
  // A client is ignored while still being fetched, so `warm` is repeated until it takes effect.
  // The programs loaded the first time and are still fresh, which leaves only the card to ask for.
  await vi.waitFor(() => {
    warm(client)
    expect(requests).toEqual(['GET clients/1'])
  })
})

test('the first six of a page are fetched unasked, once there is a connection', async () => {
  let status = 503
  const requests = await startFakeService(() => new Response('{}', { status }))
  const listFetched = () => requests.filter((request) => request.startsWith('GET clients'))
  shown.value = Array.from({ length: 25 }, (_, index) => listed(String(index)))
  markServerDegraded()
  const warm = await openRoster()
  warm(listed('1'))
  // Slightly longer than the start delay of 1500 ms, so only the missing connection can hold the
  // requests back.
  await new Promise((resolve) => setTimeout(resolve, 1600))
  expect(listFetched()).toEqual([])

  status = 200
  markServerHealthy()
  const six = [0, 1, 2, 3, 4, 5].map((id) => `GET clients/${id}`)
  // Six of the 25 listed clients, in the order of the page.
  await vi.waitFor(() => expect(listFetched()).toEqual(six))
})
