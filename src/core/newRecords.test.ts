/*
 * Checks that a creation whose answer gets lost is recognised in the list instead of being sent
 * again. The fake service stores a note or not, but rejects each creation either way. What the
 * list shows afterwards decides between the note's id, the original error and
 * `UnknownOutcomeError`.
 */
import { expect, test, vi } from 'vitest'

import { UnknownOutcomeError } from './errors'
import { createRecord } from './newRecords'

interface Note {
  id: number
  text: string
}

const LOST = new TypeError('Failed to fetch')

/** A service with the list of notes, whose answers to creations get lost. */
function startService(notes: Note[], isStored = true) {
  const service = {
    notes,
    isStored,
    list: (): Promise<Note[]> => Promise.resolve(service.notes),
    send: vi.fn<(text: string) => Promise<string>>((text) => {
      if (service.isStored) service.add(text)
      return Promise.reject(LOST)
    }),
    add: (text: string): void => {
      // The id is the list's length, so after `old` with id 0 the next notes get 1 and 2.
      service.notes = [...service.notes, { id: service.notes.length, text }]
    },
  }
  return service
}

/** Creates notes on a device that knows the given ones. */
const openDevice = (service: ReturnType<typeof startService>, known: Note[] | undefined) =>
  createRecord({
    listKnown: () => known,
    send: service.send,
    // Looked up at each call, so that a test can replace `service.list` later.
    list: () => service.list(),
    isIt: (note: Note, text) => note.text === text,
  })

const old: Note = { id: 0, text: 'Сила' }

// In the first case the note from elsewhere takes id 1 and the sent one id 2, so 2 is expected.
test.each([
  ['stored beside one from elsewhere', true, ['Сушка'], 2],
  ['stored as a twin of a known one', true, [], 1],
  ['not stored, but another one is', false, ['Сушка'], undefined],
  ['not stored, and only an older twin is there', false, [], undefined],
])('a record that was %s', async (_, isStored, addedElsewhere, id) => {
  const service = startService([old], isStored)
  const create = openDevice(service, [old])
  addedElsewhere.forEach(service.add)
  const outcome = create('Сила')
  await (id === undefined ? expect(outcome).rejects.toBe(LOST) : expect(outcome).resolves.toBe(id))
})

test('when nothing can be found out, the next try looks first, and a changed text is sent', async () => {
  vi.useFakeTimers()
  const service = startService([old])
  const create = openDevice(service, [old])
  const { list } = service
  service.list = () => Promise.reject(LOST)
  // Expected before the timers run, or the rejection would come while nothing handles it.
  const outcome = expect(create('Сушка')).rejects.toBeInstanceOf(UnknownOutcomeError)
  await vi.runAllTimersAsync()
  await outcome
  vi.useRealTimers()

  service.list = list
  expect(await create('Сушка')).toBe(1)
  expect(await create('Масса')).toBe(2)
  // One request for each text: the second try with 'Сушка' finds note 1 in the list and sends
  // nothing.
  expect(service.send).toHaveBeenCalledTimes(2)
})

test('a twin may be older if the list was unknown', async () => {
  // The older twin matches, but without a known list it can't be told from a new note.
  const create = openDevice(startService([old], false), undefined)
  await expect(create('Сила')).rejects.toBeInstanceOf(UnknownOutcomeError)
})
